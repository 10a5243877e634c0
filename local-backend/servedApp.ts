import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { serveStatic } from '@hono/node-server/serve-static';
import { type Context, Hono } from 'hono';
import { proxy } from 'hono/proxy';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import type { Environment } from './environment';
import { LOCAL_PREFIXES } from './hosts';

/** An exported web build, or a running Metro server. */
export type AppSource = { directory: string } | { devServer: string };

const PREFIXES = `const LOCAL_PREFIXES = ${JSON.stringify(LOCAL_PREFIXES)};\n`;
const browserScript = (name: string) => readFileSync(join(__dirname, 'page', name), 'utf8');

export function servedApp(source: AppSource): Hono<Environment> {
  const routes = new Hono<Environment>();
  const start = PREFIXES + browserScript('start.js');
  const worker = PREFIXES + browserScript('worker.js');
  const failingStore = browserScript('secureStore.js');
  const flagSwitch = browserScript('flags.js');
  routes.get('/__worker.js', (c) =>
    c.body(worker, 200, { 'Content-Type': 'text/javascript', 'Cache-Control': 'no-cache' }),
  );

  const scripts = ({ testConditions, state: { flags } }: Environment['Variables']) =>
    [
      testConditions.secureStoreWorks ? '' : failingStore,
      Object.keys(flags).length > 0 ? `const FLAGS = ${JSON.stringify(flags)};\n${flagSwitch}` : '',
      start,
    ].join('');

  /** Runs our start-up script first. That one starts the scripts of the app. */
  const page = (html: string, variables: Environment['Variables']) =>
    html
      .replace(/<script src="([^"]+)" defer><\/script>/g, (_, src) => {
        return `<link rel="preload" as="script" href="${src}"><script type="text/plain" data-postponed="${src}"></script>`;
      })
      .replace('<head>', () => `<head><script>${scripts(variables)}</script>`);

  if ('devServer' in source) {
    routes.all('*', async (c) => {
      const { pathname, search } = new URL(c.req.url);
      const response = await proxy(source.devServer + pathname + search, { raw: c.req.raw });
      if (!response.headers.get('content-type')?.startsWith('text/html')) return response;
      return c.html(page(await response.text(), c.var), response.status as ContentfulStatusCode);
    });
    return routes;
  }

  const index = (c: Context<Environment>) =>
    c.html(page(readFileSync(join(source.directory, 'index.html'), 'utf8'), c.var));
  routes.get('/', index);
  routes.get('/index.html', index);
  routes.use(
    serveStatic({
      root: source.directory,
      onFound: (path, c) => {
        const isHashed = /[.-][0-9a-f]{32}\./.test(path);
        c.header('Cache-Control', isHashed ? 'public, max-age=31536000, immutable' : 'no-cache');
      },
    }),
  );
  routes.get('*', (c) => {
    const isPage = (c.req.header('sec-fetch-mode') ?? 'navigate') === 'navigate';
    return isPage ? index(c) : c.notFound();
  });
  return routes;
}
