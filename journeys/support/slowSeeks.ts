import type { Page } from '@playwright/test';

/** Simulates a slow connection, on which every seek takes a second. Call it before the page opens. */
export const slowDownSeeks = (page: Page) =>
  page.addInitScript(() => {
    const { prototype } = HTMLMediaElement;
    const currentTime = Object.getOwnPropertyDescriptor(prototype, 'currentTime');
    const waits = new Map<EventTarget | null, number>();
    Object.defineProperty(prototype, 'currentTime', {
      ...currentTime,
      set(this: HTMLMediaElement, sec: number) {
        currentTime?.set?.call(this, sec);
        if (this.readyState === HTMLMediaElement.HAVE_NOTHING) return;
        clearTimeout(waits.get(this));
        this.dispatchEvent(new Event('waiting'));
        const arrive = () => {
          waits.delete(this);
          this.dispatchEvent(new Event('canplay'));
        };
        waits.set(this, window.setTimeout(arrive, 1000));
      },
    });
    const hold = (event: Event) =>
      event.isTrusted && waits.has(event.target) && event.stopImmediatePropagation();
    addEventListener('canplay', hold, true);
  });
