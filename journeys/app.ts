import { resolve } from 'node:path';
import { test as base } from '@playwright/test';
import { type Control, createControl } from '../local-backend/control';
import { type Backend, startBackend } from '../local-backend/server';
import { createTouch, type Touch } from './support/touch';

interface Journey {
  /** A new backend for each journey. It also serves the web build. */
  backend: Backend;
  /** Sets faults in the backend, and returns the requests that it has received. */
  control: Control;
  touch: Touch;
}

/** The browser logs every failed request as an error. What the app does about it is checked by the journeys. */
const REFUSED_REQUEST = /^Failed to load resource/;

export const test = base.extend<Journey>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright requires a destructured argument.
  backend: async ({}, use) => {
    const backend = await startBackend({ app: { directory: resolve(__dirname, '../dist') } });
    await use(backend);
    await backend.stop();
  },
  baseURL: ({ backend }, use) => use(backend.url),
  control: ({ backend }, use) => use(createControl(backend.url)),
  touch: async ({ page }, use) => use(await createTouch(page)),
  page: async ({ page }, use) => {
    const errors: string[] = [];
    page.on('pageerror', (error) => errors.push(error.stack ?? String(error)));
    page.on('console', (message) => {
      if (message.type() === 'error' && !REFUSED_REQUEST.test(message.text())) errors.push(message.text());
    });

    // Chromium ignores a touch that comes within 60 ms of a step back. No user is that fast.
    const goBack = page.goBack.bind(page);
    page.goBack = async (options) => {
      const response = await goBack(options);
      await page.waitForTimeout(150);
      return response;
    };

    await use(page);

    base.expect(errors, 'errors in the browser').toEqual([]);
  },
});

export { expect } from '@playwright/test';
