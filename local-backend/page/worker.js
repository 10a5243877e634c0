// Redirects requests for the app's https hosts to this server. The server defines LOCAL_PREFIXES before this script.
addEventListener('install', () => skipWaiting());
addEventListener('activate', (event) => event.waitUntil(clients.claim()));
addEventListener('message', (event) => event.waitUntil(clients.claim()));

addEventListener('fetch', (event) => {
  const { protocol, host, pathname, search } = new URL(event.request.url);
  if (protocol === 'https:' && Object.hasOwn(LOCAL_PREFIXES, host)) {
    event.respondWith(respond(event.request, LOCAL_PREFIXES[host] + pathname + search));
  }
});

async function respond(request, path) {
  const { method, headers, redirect, signal } = request;
  const body = method === 'GET' || method === 'HEAD' ? undefined : await request.arrayBuffer();
  // With the browser's cache, a request without a response would block all later ones for the same file.
  const response = await fetch(path, { method, headers, body, redirect, cache: 'no-store', signal });
  // The page may not read a response from another origin. A new `Response` counts as one of the requested host.
  if (response.type === 'opaqueredirect') return response;
  return new Response([204, 205, 304].includes(response.status) ? null : response.body, response);
}
