/*
 * Turns a Blob into an HTTP response that supports a single byte range, and makes such Blobs from
 * files, text or JSON. The type given to the Blob becomes the Content-Type.
 */
import { openAsBlob } from 'node:fs';
import { getMimeType } from 'hono/utils/mime';

/** Responds with the whole content, or with the requested byte range. */
export function bytesResponse(
  request: { method: string; headers: Headers },
  content: Blob,
  headers: Record<string, string> = {},
): Response {
  const { size } = content;
  const common = { 'Accept-Ranges': 'bytes', 'Content-Type': content.type, ...headers };
  const body = (part: Blob) => (request.method === 'HEAD' ? null : part.stream());

  // The lookahead demands a digit, so "bytes=-" does not match. Neither does a list of ranges;
  // both get the whole content with status 200.
  const [, first, last] = /^bytes=(?=.*\d)(\d*)-(\d*)$/.exec(request.headers.get('range') ?? '') ?? [];
  if (first === undefined) {
    return new Response(body(content), { headers: { ...common, 'Content-Length': String(size) } });
  }
  // An empty first number means the last bytes: "-500" of 2000 starts at 1500, and a longer suffix
  // starts at 0.
  const start = first ? Number(first) : Math.max(size - Number(last), 0);
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1;
  if (start > end) {
    return new Response(null, { status: 416, headers: { ...headers, 'Content-Range': `bytes */${size}` } });
  }
  // The end of a range is inclusive, that of slice is not.
  return new Response(body(content.slice(start, end + 1)), {
    status: 206,
    headers: {
      ...common,
      'Content-Length': String(end - start + 1),
      'Content-Range': `bytes ${start}-${end}/${size}`,
    },
  });
}

export function fileContent(path: string): Promise<Blob> {
  return openAsBlob(path, { type: getMimeType(path) ?? 'application/octet-stream' });
}

export const textContent = (text: string, type = 'text/plain; charset=utf-8') => new Blob([text], { type });
export const jsonContent = (data: unknown) => textContent(JSON.stringify(data), 'application/json');
