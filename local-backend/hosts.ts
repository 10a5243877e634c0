import { Hono } from 'hono';
import { html } from 'hono/html';
import {
  APP_WEB_ORIGIN,
  ATTACHMENT_BUCKET_ORIGIN,
  EBOOK_PUBLISHER_HOST,
  PREMIUM_MEDIA_HOST,
  PUBLIC_FILES_HOST,
  ROOT_WEB_ORIGIN,
  YOUTUBE_IMAGE_HOST,
} from '@/core/contract/origins';
import { applyFaults } from './applyFaults';
import { bytesResponse } from './bytes';
import type { Environment } from './environment';

const BUCKET_HOST = new URL(ATTACHMENT_BUCKET_ORIGIN).host;

/** The path on this server for each https host. The app itself is served for the two websites. */
export const LOCAL_PREFIXES: Record<string, string> = {
  [new URL(APP_WEB_ORIGIN).host]: '',
  [new URL(ROOT_WEB_ORIGIN).host]: '',
  ...Object.fromEntries(
    [PUBLIC_FILES_HOST, EBOOK_PUBLISHER_HOST, PREMIUM_MEDIA_HOST, YOUTUBE_IMAGE_HOST, BUCKET_HOST].map(
      (host) => [host, `/__hosts/${host}`],
    ),
  ),
};

/** Shown for pages of the two websites. At their own path, this server would open the app again. */
const webSitePage = (address: string) => html`<!doctype html>
  <html lang="en">
    <meta name="viewport" content="width=device-width" />
    <title>Quillspire</title>
    <body style="font: 16px/1.6 system-ui; margin: 20vh 2rem; text-align: center; color-scheme: light dark">
      <p>A page of the web site, which this backend does not have:</p>
      <p style="overflow-wrap: anywhere">${address}</p>
    </body>
  </html>`;

/** The other hosts: public files, ebook publisher, members-only videos, posters, and the bucket for uploads. */
export function hostRoutes(): Hono<Environment> {
  const routes = new Hono<Environment>();
  routes.all('/__hosts/:host/*', (c) => {
    const { host } = c.req.param();
    const local = new URL(c.req.url);
    const url = new URL(local.pathname.slice(`/__hosts/${host}`.length) + local.search, `https://${host}`);
    const address = url.origin + url.pathname;
    c.set('target', address);
    return applyFaults(c, address, async () => {
      const { staticFiles, objectStore, now } = c.var.state;
      if (host === BUCKET_HOST) {
        const status = c.req.method === 'PUT' ? await objectStore.receive(url, c.req.raw, now()) : 403;
        return new Response(null, { status });
      }
      if (c.req.method !== 'GET' && c.req.method !== 'HEAD') return new Response(null, { status: 405 });
      const content = await staticFiles.get(address, now());
      if (content === 404 && LOCAL_PREFIXES[host] === '') return c.html(webSitePage(url.href));
      return typeof content === 'number'
        ? new Response(null, { status: content })
        : bytesResponse(c.req.raw, content, { 'Cache-Control': 'no-cache' });
    });
  });
  return routes;
}
