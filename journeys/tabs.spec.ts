import { expect, test } from './app';

test('the app opens on its videos and goes to every tab', async ({ page }) => {
  await page.goto('/');
  const tab = (label: string) => page.getByRole('tab', { name: new RegExp(`^${label}`) });
  await expect(tab('视频')).toHaveAttribute('aria-selected', 'true');
  for (const [label, path] of [
    ['消息', '/messages'],
    ['内容', '/contents'],
    ['静澜', '/zen'],
    ['设置', '/me'],
    ['视频', '/videos'],
  ] as const) {
    await tab(label).tap();
    await expect(tab(label)).toHaveAttribute('aria-selected', 'true');
    await expect(page).toHaveURL(path);
  }

  await tab('内容').tap();
  await expect(page).toHaveURL('/contents');
  await page.keyboard.press('Escape');
  await expect(page).toHaveURL('/videos');
});
