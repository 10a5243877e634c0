// Answers for the https hosts that the app speaks to, from this server. LOCAL_PREFIXES stands above.
addEventListener('install', () => skipWaiting());
addEventListener('activate', (event) => event.waitUntil(clients.claim()));
addEventListener('message', (event) => event.waitUntil(clients.claim()));

addEventListener('fetch', (event) => {
  const { protocol, host, pathname, search } = new URL(event.request.url);
  if (protocol === 'https:' && Object.hasOwn(LOCAL_PREFIXES, host)) {
    event.respondWith(answer(event.request, LOCAL_PREFIXES[host] + pathname + search));
  }
});

async function answer(request, path) {
  const { method, headers, redirect, signal } = request;
  const body = method === 'GET' || method === 'HEAD' ? undefined : await request.arrayBuffer();
  // Through the browser's cache, an answer that does not come would hold up every later request for the same file.
  const response = await fetch(path, { method, headers, body, redirect, cache: 'no-store', signal });
  // As it is, the page could not read the answer of another origin; a new one it takes for the host's own.
  if (response.type === 'opaqueredirect') return response;
  return new Response([204, 205, 304].includes(response.status) ? null : response.body, response);
}
