import { expect, test } from './app';

test('the meditation list plays, and is still there when the network is not', async ({
  context,
  control,
  page,
}) => {
  const notice = page.getByText('离线 · 播放的是本机缓存曲目');
  const track = page.getByRole('button', { name: /^第 15 集，夜航/ });

  await page.goto('/zen');
  await page.getByRole('button', { name: '播放全部' }).tap();
  await expect(track).toHaveAccessibleName(/正在播放/);
  await page.getByRole('button', { name: '静澜，打开正在播放' }).tap();
  await expect(page.getByText(/^0:0[1-9]$/)).toBeVisible();
  await page.getByRole('button', { name: '收起播放页' }).tap();

  await context.setOffline(true);
  await expect(notice).toBeVisible();
  await expect(track).toBeVisible();
  await context.setOffline(false);
  await expect(notice).toBeHidden();

  // The next day, and no answer from the server.
  const kept = () => page.evaluate(() => localStorage.getItem('quillspire.query-cache.v1'));
  await expect.poll(kept).toContain('getZenMusicPlaylist');
  await control.setApiReachable(false);
  await page.clock.install({ time: Date.now() + 24 * 60 * 60 * 1000 });
  await page.reload();
  await expect(notice).toBeVisible();
  await expect(track).toBeVisible();
});
