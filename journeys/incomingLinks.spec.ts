import { expect, test } from './app';
import { fillSignIn } from './support/signIn';

test('a link opens its screen, or can be opened in the browser if there is none', async ({ page }) => {
  // The screen may redirect at once, for example to the sign-in.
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
  const goOnInBrowser = async (address: string) => {
    const browser = page.waitForEvent('popup');
    await page.getByRole('button', { name: '在浏览器中打开' }).tap();
    await expect((await browser).getByText(address)).toBeVisible();
    await page.getByRole('button', { name: '回到首页' }).tap();
    await expect(page).toHaveURL('/videos');
  };
  await goOnInBrowser('https://app.quillspire.example/link/content-wiki/breath');

  await page.goto('/archive/aB3_-678901/');
  await expect(page.getByText('这个链接无法在 App 内打开')).toBeVisible();
  await goOnInBrowser('https://quillspire.example/archive/aB3_-678901/');

  await page.goto('/contents/ebooks/deleted-book/2');
  await expect(page.getByText('内容不存在')).toBeVisible();
});

test('the link to a profile opens a conversation after the sign-in, and the back button leads to the messages', async ({
  page,
}) => {
  await page.goto('/u/zhouyou_walks/');
  await expect(page.getByText('登录后打开这位用户的私信')).toBeVisible();
  await fillSignIn(page, 'lin');
  await expect(page).toHaveURL('/messages/zhouyou');
  await page.getByRole('button', { name: '返回' }).tap();
  await expect(page).toHaveURL('/messages');
});
