import { chromium } from 'playwright-core';
import { tsImport } from 'tsx/esm/api';
import { chromiumOptions, PHONE } from '../browser.mjs';
import { buildWeb, webBuild } from '../prepare.mjs';

/**
 * Opens the app in a new browser with a new backend, and signs in 林间. `prepare` runs before that, and can change the
 * data of the backend. Its result is passed to `measure`.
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
