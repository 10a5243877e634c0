import { resolve } from 'node:path';
import { test as base } from '@playwright/test';
import { type Control, createControl } from '../local-backend/control';
import { type Backend, startBackend } from '../local-backend/server';
import { expectAccessible } from './support/accessibility';
import { createTouch, type Touch } from './support/touch';

interface Journey {
  /** A backend that nobody else has touched; it serves the web build too. */
  backend: Backend;
  /** Makes the backend misbehave, and tells what it was asked. */
  control: Control;
  touch: Touch;
}

/** The browser reports every refused request itself; what the app makes of it is for the journey to see. */
const REFUSED_REQUEST = /^Failed to load resource/;

/** Addresses whose screens were found in order; one look is enough for all journeys of a worker. */
const accessible = new Set<string>();

export const test = base.extend<Journey>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright wants to see which fixtures are used.
  backend: async ({}, use) => {
    const backend = await startBackend({ app: { directory: resolve(__dirname, '../dist') } });
    await use(backend);
    await backend.stop();
  },
  baseURL: ({ backend }, use) => use(backend.url),
  control: ({ backend }, use) => use(createControl(backend.url)),
  touch: async ({ page }, use) => use(await createTouch(page)),

  page: async ({ page, context, control, baseURL }, use, testInfo) => {
    const errors: string[] = [];
    const visited = new Set<string>();
    page.on('pageerror', (error) => errors.push(error.stack ?? String(error)));
    page.on('console', (message) => {
      if (message.type() === 'error' && !REFUSED_REQUEST.test(message.text())) errors.push(message.text());
    });
    page.on('framenavigated', (frame) => {
      const url = new URL(frame.url());
      if (frame === page.mainFrame() && url.origin === baseURL) visited.add(url.pathname);
    });

    await use(page);

    base.expect(errors, 'errors in the browser').toEqual([]);
    if (testInfo.status !== 'passed') return;
    // A check takes the page's time, so it comes after the journey and not in the middle of a gesture.
    await control.clearFaults();
    await control.setApiReachable(true);
    await context.setOffline(false);
    for (const path of visited) {
      if (accessible.has(path)) continue;
      await page.goto(path);
      await expectAccessible(page);
      accessible.add(path);
    }
  },
});

export { expect } from '@playwright/test';
