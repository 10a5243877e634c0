import type { Page } from '@playwright/test';
import { PHONE } from '../scripts/browser.mjs';
import { expect, test } from './app';

/** Records every change of volume of the page's players, and when they pause. */
async function listen(page: Page) {
  await page.addInitScript(() => {
    const heard: (number | 'pause')[] = [];
    const players = new Set<HTMLMediaElement>();
    const play = HTMLMediaElement.prototype.play;
    HTMLMediaElement.prototype.play = function () {
      if (!players.has(this)) {
        players.add(this);
        this.addEventListener('volumechange', () => this.paused || heard.push(this.volume));
        this.addEventListener('pause', () => heard.push('pause'));
      }
      return play.call(this);
    };
    const sounding = () => [...players].filter((player) => !player.paused && player.currentTime > 0);
    Object.assign(window, { heard, volumes: () => sounding().map((player) => player.volume) });
  });
  return {
    heard: () => page.evaluate<(number | 'pause')[]>('heard'),
    volumes: () => page.evaluate<number[]>('volumes()'),
  };
}

test('the sleep timer fades the music out while the user reads, and the music starts again at full volume', async ({
  page,
  touch,
}) => {
  await page.clock.install();
  const { heard, volumes } = await listen(page);
  await page.goto('/zen');
  await page.getByRole('button', { name: '呼吸之间' }).first().click();
  await expect.poll(volumes).toEqual([1]);
  await page.getByRole('button', { name: '静澜，打开正在播放' }).click();
  await page.getByRole('button', { name: '睡眠定时' }).click();
  // While the choices are still sliding up, a swipe may miss them.
  await expect(page.getByRole('button', { name: '关闭睡眠定时' }).locator('..')).toHaveCSS('opacity', '1');
  // In a low window, the choices scroll. Scrolling back to the first one does not close them.
  await page.setViewportSize({ width: 360, height: 280 });
  const last = page.getByRole('radio', { name: '睡眠定时 自定义' });
  // Only this swipe may be repeated: a second one in the other direction closes the choices.
  await expect(async () => {
    await touch.swipe({ x: 180, y: 250 }, { x: 180, y: 100 });
    await expect(last).toBeInViewport({ ratio: 1, timeout: 1000 });
  }).toPass();
  await touch.swipe({ x: 180, y: 150 }, { x: 180, y: 270 });
  await expect(page.getByRole('radio', { name: '睡眠定时 15 分钟' })).toBeInViewport({ ratio: 1 });
  await page.setViewportSize(PHONE.viewport);
  await last.click();
  const minutes = page.getByLabel('自定义睡眠定时分钟数');
  await minutes.fill('900');
  await page.getByRole('button', { name: '设定自定义睡眠定时' }).click();
  await expect(page.getByText('请输入 1–480 分钟')).toBeVisible();
  // A full-width digit, as Chinese keyboards type it.
  await minutes.fill('１');

  // From here on, the clock of the page moves only when the test moves it. The music plays in real time.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1000));
  await page.getByRole('button', { name: '设定自定义睡眠定时' }).click();
  // The browser draws a frame before the press is handled.
  await page.clock.runFor(20);
  await page.clock.runFor(50);
  await expect(page.getByText('睡眠定时 1:00 后暂停')).toBeVisible();
  const end = await page.evaluate(() => Date.now() + 60_000);

  await page.clock.resume();
  await page.getByRole('button', { name: '收起播放页' }).click();
  await page.getByRole('tab', { name: '内容' }).click();
  await page.getByRole('tab', { name: '电子书' }).click();
  await page.getByText('慢慢走').first().click();
  await page.getByRole('button', { name: '第 1 章 从门口到巷口' }).click();
  await page.getByRole('button', { name: '下一页' }).click();
  const place = page.getByTestId('reader-page-a11y-actions');
  await expect(place).toHaveAttribute('aria-valuenow', '2');
  await page.clock.pauseAt(end - 1000);
  expect(await heard()).toEqual([]);
  expect(await volumes()).toEqual([1]);

  await page.clock.runFor(2000);
  await expect.poll(heard).toEqual([0.875, 0.75, 0.625, 0.5]);
  await page.clock.runFor(1000);
  await expect.poll(heard).toEqual([0.875, 0.75, 0.625, 0.5, 0.375, 0.25, 0.125, 'pause']);

  await page.clock.resume();
  await expect(place).toHaveAttribute('aria-valuenow', '2');
  await page.getByRole('button', { name: '退出阅读模式' }).click();
  await page.getByRole('button', { name: '返回' }).click();
  await page.getByRole('tab', { name: '静澜' }).click();
  await page.getByRole('button', { name: '播放', exact: true }).last().click();
  await expect.poll(volumes).toEqual([1]);
});
