import { expect, test } from './app';

test('a link from outside opens its screen, and what has none can go on in the browser', async ({ page }) => {
  // The screen may lead on at once, as to a sign-in.
  const open = async (link: string, route: string) => {
    const arrival = page.waitForURL((url) => url.pathname === route, { waitUntil: 'commit' });
    await page.goto(link);
    await arrival;
  };
  await open(`/auth/qr/${'Ab_-'.repeat(11)}`, '/auth/qr');
  await open('/u/quiet_reader/', '/profile/quiet_reader');
  await open('/u/nobody', '/profile/_invalid');

  await page.goto('/quillspire://link/content-wiki/breath');
  await expect(page.getByText('此链接暂不支持在 App 内打开')).toBeVisible();
  await page.getByRole('button', { name: '回到首页' }).tap();
  await expect(page).toHaveURL('/videos');

  await page.goto('/archive/aB3_-678901/');
  await expect(page.getByText('这个链接无法在 App 内打开')).toBeVisible();
  const browser = page.waitForEvent('popup');
  await page.getByRole('button', { name: '在浏览器中打开' }).tap();
  await expect((await browser).getByText('https://quillspire.example/archive/aB3_-678901/')).toBeVisible();
  await page.getByRole('button', { name: '回到首页' }).tap();
  await expect(page).toHaveURL('/videos');
});
