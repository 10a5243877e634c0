import { createServer, type OutgoingHttpHeaders } from 'node:http';
import type { AddressInfo } from 'node:net';
import { gzipSync } from 'node:zlib';
import { runOverdueTimers } from '@/core/backgroundTimers';
import { parsePublicVideoScriptUrl, parsePublisherEbookAssetUrl } from './publicFileUrls';
import { createPublicStaticPort } from './publicStatic';

const ID = 'aB3_-678901';
const FILES = `https://files.quillspire.example/tasks/${ID}`;
const BOOKS = 'https://books.quillspire.example';

interface ServerResponse {
  status?: number;
  headers?: OutgoingHttpHeaders;
  body?: Uint8Array | string;
}

let nextResponse: ServerResponse;
const server = createServer(({ method, headers }, response) => {
  // Some proxies compress everything that they may, and then the length is unknown, also in response to HEAD.
  const { 'Content-Length': _, ...compressed } = nextResponse.headers ?? {};
  const isCompressed = method === 'HEAD' && headers['accept-encoding']?.includes('gzip');
  const sent = isCompressed ? compressed : nextResponse.headers;
  response.writeHead(nextResponse.status ?? 200, sent).end(nextResponse.body);
});

/** Requests to the public hosts go to the test's own server, as in the local build. */
const port = createPublicStaticPort(async (input, init) => {
  const { port: local } = server.address() as AddressInfo;
  const response = await fetch(`http://127.0.0.1:${local}${new URL(String(input)).pathname}`, init);
  return new Response(response.body, response);
});

beforeAll(() => new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve)));
afterAll(() => new Promise((resolve) => server.close(resolve)));

test.each([
  [`${FILES}/script.txt`, `${FILES}/script.txt`],
  [`https://FILES.quillspire.example:443/tasks/${ID}/script.txt`, `${FILES}/script.txt`],
  [`https://files.quillspire.example:8443/tasks/${ID}/script.txt`, undefined],
  [`http://files.quillspire.example/tasks/${ID}/script.txt`, undefined],
  [`https://me@files.quillspire.example/tasks/${ID}/script.txt`, undefined],
  [`https://files.quillspire.example.evil.example/tasks/${ID}/script.txt`, undefined],
  [`${FILES}/script.txt?`, undefined],
  [`${FILES}/script.txt#a`, undefined],
  [`${FILES}/video.mp4`, undefined],
  [`${FILES}/../other/script.txt`, undefined],
  [`https://files.quillspire.example/tasks/${ID.toLowerCase()}/script.txt`, undefined],
])('script URL %s', (url, parsed) => {
  expect(parsePublicVideoScriptUrl(url, ID)?.url).toBe(parsed);
});

test.each([
  [`${BOOKS}/books/a/cover.jpg`, true],
  [`${BOOKS}/books/%2e%2e/private/key`, false],
  [`${BOOKS}/books/../private/key`, false],
  [`${BOOKS}/books/a..b`, false],
  [`${BOOKS}/private/a`, false],
])('publisher URL %s: %s', (url, isAccepted) => {
  expect(parsePublisherEbookAssetUrl(url) !== null).toBe(isAccepted);
});

test('the usual URLs of a long list are checked without `new URL`, which is slow on phones', () => {
  const parse = jest.spyOn(globalThis, 'URL');
  expect(parsePublisherEbookAssetUrl(`${BOOKS}/books/a/cover.jpg`)).toBe(`${BOOKS}/books/a/cover.jpg`);
  expect(parse).not.toHaveBeenCalled();
  parse.mockRestore();
});

const TEXT = { 'Content-Type': 'text/plain; charset=utf-8' };
const VIDEO = { 'Content-Type': 'Video/MP4; codecs="avc1"', 'Content-Length': 9 };
const probe = () => port.probeVideo(`${FILES}/video.mp4`, ID);
const script = () => port.loadVideoScript(`${FILES}/script.txt`, ID);
const json = () => port.loadPublisherEbookDocument(`${BOOKS}/catalog/catalog.json`, 'json');
const markdown = () => port.loadPublisherEbookDocument(`${BOOKS}/books/a/1.md`, 'markdown');

test.each<[string, () => Promise<unknown>, ServerResponse, object | string]>([
  ['video', probe, { headers: VIDEO }, { state: 'available', video: { url: `${FILES}/video.mp4` } }],
  ['empty video', probe, { headers: { ...VIDEO, 'Content-Length': 0 } }, 'content-length-rejected'],
  ['text instead of a video', probe, { headers: TEXT }, 'content-type-rejected'],
  ['missing video', probe, { status: 404 }, { reason: 'http-error', status: 404 }],
  [
    'moved video',
    probe,
    { status: 302, headers: { Location: '/' } },
    { reason: 'redirect-rejected', status: 302 },
  ],

  [
    'script',
    script,
    { headers: { 'Content-Type': 'TEXT/plain ; Charset=UTF-8' }, body: '\uFEFF你好' },
    { text: '你好' },
  ],
  [
    'compressed script',
    script,
    { headers: { ...TEXT, 'Content-Encoding': 'gzip' }, body: gzipSync('你好'.repeat(99)) },
    { text: '你好'.repeat(99) },
  ],
  [
    'script without charset',
    script,
    { headers: { 'Content-Type': 'text/plain' }, body: 'a' },
    'content-type-rejected',
  ],
  [
    'script with an unsupported compression',
    script,
    { headers: { ...TEXT, 'Content-Encoding': 'compress' } },
    'content-encoding-rejected',
  ],
  ['long script', script, { headers: TEXT, body: 'a'.repeat(524_289) }, 'content-length-rejected'],
  [
    'script declared too long',
    script,
    { headers: { ...TEXT, 'Content-Length': 524_289 }, body: 'a'.repeat(524_289) },
    'content-length-rejected',
  ],
  [
    'incomplete character',
    script,
    { headers: TEXT, body: new Uint8Array([0x61, 0xe4, 0xbd]) },
    'invalid-utf8',
  ],

  [
    'json',
    json,
    { headers: { 'Content-Type': 'application/json; charset=utf-8' }, body: '{}' },
    { text: '{}' },
  ],
  ['text instead of JSON', json, { headers: TEXT, body: '{}' }, 'content-type-rejected'],
  ['Markdown sent as plain text', markdown, { headers: TEXT, body: '# a' }, { text: '# a' }],
  ['long chapter', markdown, { headers: TEXT, body: 'a'.repeat(1_048_577) }, 'content-length-rejected'],
])('%s', async (_, load, given, expected) => {
  nextResponse = given;
  expect(await load()).toMatchObject(typeof expected === 'string' ? { reason: expected } : expected);
});

test('a text that is shorter than declared is rejected', async () => {
  const headers = { 'Content-Type': 'text/markdown; charset=utf-8', 'Content-Length': '9' };
  const truncated = (more = {}) =>
    createPublicStaticPort(async () => new Response('# a', { headers: { ...headers, ...more } }));
  const chapter = `${BOOKS}/books/a/1.md`;
  expect(await truncated().loadPublisherEbookDocument(chapter, 'markdown')).toMatchObject({
    reason: 'content-length-rejected',
  });
  expect(
    await truncated({ 'Content-Encoding': 'gzip' }).loadPublisherEbookDocument(chapter, 'markdown'),
  ).toMatchObject({ text: '# a' });
});

test('a cancelled request and an unreachable host are reported as network errors', async () => {
  const unreachable = createPublicStaticPort(() => fetch('http://127.0.0.1:1'));
  const broken = { state: 'unavailable', reason: 'network-error' };
  expect(await port.probeVideo(`${FILES}/video.mp4`, ID, AbortSignal.abort())).toEqual(broken);
  expect(await unreachable.loadVideoScript(`${FILES}/script.txt`)).toEqual(broken);
});

test('a request without a response times out even behind a locked screen, where timers are suspended', async () => {
  jest.useFakeTimers();
  const silent = createPublicStaticPort(() => new Promise(() => {}));
  const verdict = silent.probeVideo(`${FILES}/video.mp4`, ID);
  // Three attempts with growing time limits, and a delay after each of the first two.
  for (const ms of [8000, 500, 16_000, 1000, 24_000]) {
    jest.setSystemTime(Date.now() + ms);
    runOverdueTimers();
    for (let turn = 0; turn < 20; turn += 1) await Promise.resolve();
  }
  expect(await verdict).toMatchObject({ reason: 'timeout' });
  jest.useRealTimers();
});
