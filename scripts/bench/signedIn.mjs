import { chromium } from 'playwright-core';
import { tsImport } from 'tsx/esm/api';
import { chromiumOptions, PHONE } from '../browser.mjs';
import { buildWeb, webBuild } from '../prepare.mjs';

/**
 * Opens the app for 林间, in a browser and with a backend of its own, which `prepare` makes ready before.
 * `measure` gets a page, its context, the backend's control, and what `prepare` has answered.
 */
export async function signedIn(measure, prepare) {
  buildWeb();
  const { startBackend } = await tsImport('../../local-backend/server.ts', import.meta.url);
  const { createControl } = await tsImport('../../local-backend/control.ts', import.meta.url);
  const { signIn } = await tsImport('../../journeys/support/signIn.ts', import.meta.url);
  const backend = await startBackend({ app: { directory: webBuild } });
  const browser = await chromium.launch(chromiumOptions());
  try {
    const control = createControl(backend.url);
    const prepared = await prepare?.(control);
    const context = await browser.newContext({ ...PHONE, baseURL: backend.url });
    const page = await context.newPage();
    await signIn(page, 'lin');
    return await measure({ page, context, control, prepared });
  } finally {
    await browser.close();
    await backend.stop();
  }
}
