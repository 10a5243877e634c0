import { Hono } from 'hono';
import {
  APP_WEB_ORIGIN,
  ATTACHMENT_BUCKET_ORIGIN,
  EBOOK_PUBLISHER_HOST,
  PREMIUM_MEDIA_HOST,
  PUBLIC_FILES_HOST,
  ROOT_WEB_ORIGIN,
} from '@/core/config/origins';
import { bytesResponse } from './bytes';
import type { Environment } from './environment';
import { misbehave } from './misbehaviour';

const BUCKET_HOST = new URL(ATTACHMENT_BUCKET_ORIGIN).host;

/** Where this server answers for a path of each https host. The two web sites are the app itself. */
export const LOCAL_PREFIXES: Record<string, string> = {
  [new URL(APP_WEB_ORIGIN).host]: '',
  [new URL(ROOT_WEB_ORIGIN).host]: '',
  ...Object.fromEntries(
    [PUBLIC_FILES_HOST, EBOOK_PUBLISHER_HOST, PREMIUM_MEDIA_HOST, BUCKET_HOST].map((host) => [
      host,
      `/__hosts/${host}`,
    ]),
  ),
};

/** The files host, the publisher, members media and the bucket for uploads. */
export function hostRoutes(): Hono<Environment> {
  const routes = new Hono<Environment>();
  routes.all('/__hosts/:host/*', (c) => {
    const { host } = c.req.param();
    const local = new URL(c.req.url);
    const url = new URL(local.pathname.slice(`/__hosts/${host}`.length) + local.search, `https://${host}`);
    const address = url.origin + url.pathname;
    c.set('target', address);
    return misbehave(c, address, async () => {
      const { shelf, objectStore } = c.var.state;
      if (host === BUCKET_HOST) {
        const status = c.req.method === 'PUT' ? await objectStore.receive(url, c.req.raw, Date.now()) : 403;
        return new Response(null, { status });
      }
      if (c.req.method !== 'GET' && c.req.method !== 'HEAD') return new Response(null, { status: 405 });
      const content = await shelf.get(address, Date.now());
      return typeof content === 'number'
        ? new Response(null, { status: content })
        : bytesResponse(c.req.raw, content, { 'Cache-Control': 'no-cache' });
    });
  });
  return routes;
}
