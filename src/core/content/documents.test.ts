import { createOperationClient, unwrap } from '@/core/operations';
import type { Invoke } from '@/core/operations/types';
import { SAMPLE_ACCOUNT } from '../../../local-backend/areas/auth';
import { TRANSCRIPTS } from '../../../local-backend/areas/transcripts';
import { LOCAL_PREFIXES } from '../../../local-backend/hosts';
import { type Backend, startBackend } from '../../../local-backend/server';
import { createArchiveScriptPort } from './archiveScript';
import { createEbookPublisherDocumentPort } from './ebookPublisherDocument';
import { PUBLISHER_EBOOK_CHANNEL_FEED_URL } from './publicFileUrls';
import { createPublicStaticPort } from './publicStatic';

// biome-ignore lint/suspicious/noExplicitAny: the tests break the documents in every way.
type Json = any;

let backend: Backend;
let invoke: Invoke;
/** Changes the next responses, to make them invalid. */
let breakResponse: (body: Json, headers: Headers) => void;

beforeAll(async () => {
  backend = await startBackend();
  let token: string | null = null;
  const client = createOperationClient({
    config: { apiOrigin: backend.url, profile: 'production' },
    identity: () => ({ appVersion: '1.0.0', installId: 'test' }),
    session: {
      getAccessToken: () => token,
      getUserId: () => null,
      hasRefresh: () => false,
      refreshOnce: async () => false,
    },
    async fetch(input, init) {
      const response = await fetch(input, init);
      const body = (await response.json()) as Json;
      const headers = new Headers(response.headers);
      breakResponse(body, headers);
      return Response.json(body, { status: response.status, headers });
    },
  });
  invoke = client.invoke;
  breakResponse = () => {};
  token = unwrap(await invoke<{ accessToken: string }>('login', { body: SAMPLE_ACCOUNT })).accessToken;
});
beforeEach(() => {
  breakResponse = () => {};
});
afterAll(() => backend.stop());

const readScript = (id = 'q7Rivr-Dusk') => createArchiveScriptPort(invoke).load(id);
const readBook = (slug = 'tea-in-the-rain', key = '2', variant = 'zh-Hans') =>
  createEbookPublisherDocumentPort(invoke).load(slug, key, variant);

const publicStatic = createPublicStaticPort(async (input, init) => {
  const { host, pathname } = new URL(String(input));
  const response = await fetch(backend.url + LOCAL_PREFIXES[host] + pathname, init);
  return new Response(response.body, response);
});

test('every book can be loaded publicly, and as a document for signed-in users', async () => {
  const open = async (url: string, kind: 'json' | 'markdown') => {
    const result = await publicStatic.loadPublisherEbookDocument(url, kind);
    if (result.state !== 'body') throw new Error(`${url}: ${result.reason}`);
    return kind === 'json' ? (JSON.parse(result.text) as Json) : result.text;
  };
  const { books } = await open(PUBLISHER_EBOOK_CHANNEL_FEED_URL, 'json');
  expect(books.length).toBeGreaterThan(2);
  for (const { slug, variants } of books) {
    for (const [variant, edition] of Object.entries<Json>(variants)) {
      const { chapters } = edition.reading_url ? await open(edition.reading_url, 'json') : { chapters: [] };
      const preface = edition.preface_url ? [['preface', edition.preface_url]] : [];
      for (const [key, url] of [...preface, ...chapters.map((c: Json) => [`${c.n}`, c.url])]) {
        const document = await readBook(slug, key, variant);
        expect(await open(url, 'markdown')).toContain(document.title);
      }
    }
  }
});

test('signed-in users can load every script, and everyone those of free videos', async () => {
  for (const { youtubeVideoId, access, title } of TRANSCRIPTS.values()) {
    const document = await readScript(youtubeVideoId);
    expect(document.title).toBe(title);
    const url = `https://files.quillspire.example/tasks/${youtubeVideoId}/script.txt`;
    expect(await publicStatic.loadVideoScript(url, youtubeVideoId)).toMatchObject(
      access === 'free' ? { text: document.scriptText } : { status: 404 },
    );
  }
});

const mayBeCached = (_: Json, headers: Headers) => headers.set('Cache-Control', 'private, no-store, public');
const isForAnybody = (_: Json, headers: Headers) => headers.delete('Vary');

test.each<[string, string, typeof breakResponse]>([
  ['response that may be cached', 'response-cache-policy', mayBeCached],
  ['response that is the same for all users', 'response-cache-policy', isForAnybody],
  ['unsupported language', 'response-shape', (body) => (body.contentLocale = 'zh-Hant')],
  ['empty script', 'response-shape', (body) => (body.scriptText = '')],
  ['other video', 'response-identity', (body) => (body.pageRef.pageId = 'Q7RIVR-DUSK')],
  ['script too long in bytes', 'response-size', (body) => (body.scriptText = '长'.repeat(174_763))],
  ['excerpts without a proof', 'response-shape', (body) => (body.capture.descriptor.captureProof = '')],
  [
    'no reason why excerpts cannot be saved',
    'response-shape',
    (body) => (body.capture = { state: 'not_saveable', descriptor: null }),
  ],
])('a script is rejected: %s', async (_, reason, change) => {
  breakResponse = change;
  await expect(readScript()).rejects.toMatchObject({ name: 'ArchiveScriptContractError', reason });
});

test.each<[string, string, typeof breakResponse]>([
  ['response that may be cached', 'response-cache-policy', mayBeCached],
  ['other edition', 'response-shape', (body) => (body.editionSlug = 'walking-slowly')],
  [
    'page reference of the whole book',
    'response-identity',
    (body) => (body.pageRef.pageId = 'tea-in-the-rain'),
  ],
  ['other chapter', 'response-identity', (body) => (body.document.authoredChapterNumber = 3)],
  ['text too long in bytes', 'response-size', (body) => (body.projection.text = '长'.repeat(174_763))],
  ['wrong length', 'response-shape', (body) => (body.projection.scalarLength += 1)],
  ['no blocks', 'response-shape', (body) => (body.projection.blocks = [])],
  ['block out of order', 'response-shape', (body) => body.projection.blocks.reverse()],
  ['block with another text', 'response-shape', (body) => (body.projection.blocks[1].text = '字'.repeat(48))],
  ['overlapping blocks', 'response-shape', (body) => (body.projection.blocks[1] = body.projection.blocks[0])],
  ['capture is null', 'response-shape', (body) => (body.capture = null)],
])('a chapter is rejected: %s', async (_, reason, change) => {
  breakResponse = change;
  await expect(readBook()).rejects.toMatchObject({ name: 'EbookPublisherDocumentContractError', reason });
});

test('an emoji counts as one character, and there may be gaps between blocks', async () => {
  breakResponse = (body) => {
    const block = (blockIndex: number, text: string, start: number, end: number, utf8ByteLength: number) => {
      return { blockIndex, blockKind: 'prose', text, start, end, scalarLength: end - start, utf8ByteLength };
    };
    body.projection = {
      schemaVersion: 'plain-text-v1',
      text: '🍵茶\n\n🌧雨',
      scalarLength: 6,
      utf8ByteLength: 16,
      blocks: [block(0, '🍵茶', 0, 2, 7), block(1, '雨', 5, 6, 3)],
    };
    delete body.capture;
  };
  expect((await readBook()).projection.blocks).toHaveLength(2);
});

test.each([
  ['script', () => readScript('q7Rivr.Dusk'), 'invalid-video-id'],
  ['edition', () => readBook('tea--rain'), 'invalid-request-identity'],
  ['chapter', () => readBook('tea-in-the-rain', '01'), 'invalid-request-identity'],
])('an invalid ID of a %s is not requested', async (_, read, reason) => {
  breakResponse = () => {
    throw new Error('sent');
  };
  await expect(read()).rejects.toMatchObject({ reason });
});
