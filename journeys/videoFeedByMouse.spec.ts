import { expect, test } from './app';

/** After a shorter pause, the wheel still counts as the same turn. */
const TURN_ENDS_MS = 200;

test.use({ isMobile: false, hasTouch: false });

test('one turn of the mouse wheel moves by one video, the space bar pauses, and the list of playlists scrolls', async ({
  page,
}) => {
  await page.goto('/');
  const first = page.locator('video').first();
  await page.getByRole('button', { name: '播放视频' }).click();
  await expect(first).toHaveJSProperty('paused', false);
  await page.keyboard.press('Space');
  await expect(first).toHaveJSProperty('paused', true);
  await page.keyboard.press('Space');
  await expect(first).toHaveJSProperty('paused', false);
  for (const title of ['庄周梦蝶：醒来以后先笑一笑', '一年快过完了，好像什么都没做成']) {
    await page.mouse.move(195, 600);
    await page.mouse.wheel(0, 120);
    await expect(page.getByRole('button', { name: `暂停${title}` })).toBeVisible();
    await page.waitForTimeout(TURN_ENDS_MS);
  }

  await page.getByRole('button', { name: /打开合集抽屉$/ }).click();
  await page.getByRole('radio').first().hover();
  const last = page.getByRole('radio', { name: /^其他，/ });
  await expect(last).not.toBeInViewport();
  await page.mouse.wheel(0, 5000);
  await expect(last).toBeInViewport();
});
