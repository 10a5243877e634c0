import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { serveStatic } from '@hono/node-server/serve-static';
import { Hono } from 'hono';
import { proxy } from 'hono/proxy';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import type { Environment } from './environment';
import { LOCAL_PREFIXES } from './hosts';

/** An exported web build, or a running Metro server. */
export type AppSource = { directory: string } | { devServer: string };

const PREFIXES = `const LOCAL_PREFIXES = ${JSON.stringify(LOCAL_PREFIXES)};\n`;
const browserScript = (name: string) => PREFIXES + readFileSync(join(__dirname, 'page', name), 'utf8');

export function servedApp(source: AppSource): Hono<Environment> {
  const routes = new Hono<Environment>();
  const start = browserScript('start.js');
  const worker = browserScript('worker.js');
  routes.get('/__worker.js', (c) =>
    c.body(worker, 200, { 'Content-Type': 'text/javascript', 'Cache-Control': 'no-cache' }),
  );

  /** Puts our start-up script first and leaves it to that to start the app's. */
  const page = (html: string) =>
    html
      .replace(/<script src="([^"]+)" defer><\/script>/g, (_, src) => {
        return `<link rel="preload" as="script" href="${src}"><script type="text/plain" data-held="${src}"></script>`;
      })
      .replace('<head>', () => `<head><script>${start}</script>`);

  if ('devServer' in source) {
    routes.all('*', async (c) => {
      const { pathname, search } = new URL(c.req.url);
      const response = await proxy(source.devServer + pathname + search, { raw: c.req.raw });
      if (!response.headers.get('content-type')?.startsWith('text/html')) return response;
      return c.html(page(await response.text()), response.status as ContentfulStatusCode);
    });
    return routes;
  }

  const index = () => page(readFileSync(join(source.directory, 'index.html'), 'utf8'));
  routes.get('/', (c) => c.html(index()));
  routes.get('/index.html', (c) => c.html(index()));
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
    return isPage ? c.html(index()) : c.notFound();
  });
  return routes;
}
