import { resolve } from 'node:path';
import { test as base } from '@playwright/test';
import { type Backend, startBackend } from '../local-backend/server';

/** Every worker has a backend of its own, which serves the web build: journeys run side by side and share no state. */
export const test = base.extend<object, { backend: Backend }>({
  backend: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright wants to see which fixtures are used.
    async ({}, use) => {
      const backend = await startBackend({ app: { directory: resolve(__dirname, '../dist') } });
      await use(backend);
      await backend.stop();
    },
    { scope: 'worker' },
  ],
  baseURL: ({ backend }, use) => use(backend.url),
});

export { expect } from '@playwright/test';
