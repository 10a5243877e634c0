import type { Page } from '@playwright/test';

/**
 * Nobody waits for the end of a track. Call it before the page opens; it answers with the way further on in
 * the track.
 */
export async function followMusic(page: Page) {
  await page.addInitScript(() => {
    const { play } = HTMLAudioElement.prototype;
    HTMLAudioElement.prototype.play = function () {
      Object.assign(globalThis, { playingMusic: this });
      return play.call(this);
    };
  });
  return (share: number) =>
    page.evaluate((to) => {
      const { playingMusic } = globalThis as unknown as { playingMusic: HTMLAudioElement };
      playingMusic.currentTime = playingMusic.duration * to;
    }, share);
}
