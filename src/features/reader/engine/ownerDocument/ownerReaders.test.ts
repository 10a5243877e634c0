import { projectMarkdown } from '../../../../../local-backend/plainText';
import {
  adaptEbookPublisherDocumentOwnerReader,
  adaptEbookReadingChapterOwnerReader,
  adaptScriptureReaderDocument,
  adaptWikiPageOwnerReader,
} from './ownerReaders';

// biome-ignore lint/suspicious/noExplicitAny: the tests break the documents in every way
type Json = any;

const MARKDOWN = '# 茶 🍵\n\n水开了。\n\n| 茶 | 水 |\n|--|--|\n| 绿 | 温 |';

const mode = { state: 'supported', maxScalars: 2000, reason: null };

function wikiPage(): Json {
  const projection = projectMarkdown(MARKDOWN);
  return {
    slug: 'cha',
    pageRef: { surface: 'wiki', pageId: 'cha' },
    contentLocale: 'zh-Hans',
    sourceRevision: { kind: 'wiki_release', id: 'w1', generation: '1' },
    projection,
    capture: {
      state: 'saveable',
      descriptor: {
        schemaVersion: 'capture-descriptor-v1',
        captureRevision: 'r1',
        captureProof: 'proof',
        captureProofExpiresAt: '2026-06-01T00:00:00Z',
        projectionVersion: 'plain-text-v1',
        contentLocale: 'zh-Hans',
        modes: { selection: { ...mode }, wholeBlock: mode, wholeSource: mode },
      },
    },
  };
}
const adapt = (page: unknown) => adaptWikiPageOwnerReader(page, 'cha', MARKDOWN);

test('a valid page is shown with its projection, and excerpts can be saved', () => {
  const page = wikiPage();
  expect(adapt(page)).toMatchObject({
    kind: 'verified',
    text: '茶 🍵\n\n水开了。\n\n茶\t水\n绿\t温',
    markdown: false,
    captureState: 'saveable',
    captureContext: { pageRef: page.pageRef, capture: page.capture },
  });
  page.capture = { state: 'not_saveable', descriptor: null, reason: 'recalled' };
  expect(adapt(page)).toMatchObject({
    captureState: 'not-saveable',
    captureContext: { capture: page.capture },
  });
});

/** Replaces the text with its first two blocks and a gap between them. The offsets of the blocks stay correct. */
function putBetween(page: Json, gap: string) {
  const [first, second] = page.projection.blocks;
  const text = first.text + gap + second.text;
  const start = first.end + gap.length;
  const next = { ...second, start, end: start + second.scalarLength };
  page.projection = {
    ...page.projection,
    text,
    scalarLength: next.end,
    utf8ByteLength: Buffer.byteLength(text),
    blocks: [first, next],
  };
}

test.each<[string, string, (page: Json) => void]>([
  ['of another slug', 'identity-mismatch', (page) => (page.pageRef.pageId = 'shui')],
  ['of another kind', 'identity-mismatch', (page) => (page.sourceRevision.kind = 'ebook_release')],
  ['without a generation', 'identity-mismatch', (page) => delete page.sourceRevision.generation],
  ['with a wrong length', 'projection-invalid', (page) => (page.projection.scalarLength += 1)],
  ['with a skipped block', 'projection-invalid', (page) => page.projection.blocks.shift()],
  ['with text after its blocks', 'projection-invalid', (page) => page.projection.blocks.pop()],
  ['with a space between blocks', 'projection-invalid', (page) => putBetween(page, ' \n')],
  [
    'without a matching language',
    'capture-invalid',
    (page) => (page.capture.descriptor.contentLocale = null),
  ],
  [
    'without a valid expiry time',
    'capture-invalid',
    (page) => (page.capture.descriptor.captureProofExpiresAt = 'soon'),
  ],
  ['without a limit', 'capture-invalid', (page) => (page.capture.descriptor.modes.selection.maxScalars = 0)],
  [
    'with an unknown reason for not being saveable',
    'capture-invalid',
    (page) => (page.capture = { state: 'not_saveable', descriptor: null, reason: 'because' }),
  ],
])('a page %s can only be copied', (_, reason, spoil) => {
  const page = wikiPage();
  spoil(page);
  expect(adapt(page)).toEqual({ kind: 'copy-only', text: MARKDOWN, markdown: true, reason });
});

test('blocks may follow each other directly or after empty lines', () => {
  const page = wikiPage();
  for (const gap of ['', '\n\n\n']) {
    putBetween(page, gap);
    expect(adapt(page).kind).toBe('verified');
  }
});

test('a text that is too long or has too many blocks can only be copied', () => {
  const page = wikiPage();
  const pageOf = (text: string, count: number) => {
    const length = text.length / count;
    const blocks = Array.from({ length: count }, (_, blockIndex) => ({
      blockIndex,
      blockKind: 'prose',
      text: text.slice(blockIndex * length, (blockIndex + 1) * length),
      start: blockIndex * length,
      end: (blockIndex + 1) * length,
      scalarLength: length,
      utf8ByteLength: length,
    }));
    const projection = {
      ...page.projection,
      text,
      scalarLength: text.length,
      utf8ByteLength: text.length,
      blocks,
    };
    return adapt({ ...page, projection }).kind;
  };
  expect([pageOf('x'.repeat(524_288), 1), pageOf('x'.repeat(524_289), 1)]).toEqual(['verified', 'copy-only']);
  expect([pageOf('x'.repeat(4096), 4096), pageOf('x'.repeat(4097), 4097)]).toEqual(['verified', 'copy-only']);
});

test("without the server's document, the text can only be copied", () => {
  const copy = { kind: 'copy-only', text: MARKDOWN, markdown: true, reason: 'owner-group-missing' };
  expect(adapt(null)).toEqual(copy);
  expect(adaptScriptureReaderDocument(undefined, 'xin-jing', 'zh-Hans', MARKDOWN)).toEqual(copy);
});

test('an excerpt of a book contains its edition and chapter', () => {
  const page = wikiPage();
  const { text } = page.projection;
  const chapter = {
    ...page,
    pageRef: { surface: 'ebook', pageId: 'tea-2' },
    sourceRevision: { ...page.sourceRevision, kind: 'ebook_release' },
    n: 2,
    variantKey: 'default',
  };
  const read = (change: object, content = text) =>
    adaptEbookReadingChapterOwnerReader({ ...chapter, ...change }, content);
  expect(read({})).toMatchObject({ captureContext: { variantKey: 'default', chapterKey: '2' } });
  expect(read({}, `${text} `)).toMatchObject({ reason: 'projection-mismatch' });
  expect(read({ n: 0 })).toMatchObject({ text, reason: 'identity-mismatch' });
  expect(read({ variantKey: 'en' })).toMatchObject({ reason: 'identity-mismatch' });

  const preface = {
    ...chapter,
    schema: 'quillspire.ebook-publisher-document/1',
    editionSlug: 'tea',
    sourceRevision: { ...page.sourceRevision, kind: 'publisher_release' },
    document: { kind: 'preface', key: 'preface', chapterKey: null, sectionKey: 'preface' },
  };
  const open = (document: unknown, documentKey = 'preface') =>
    adaptEbookPublisherDocumentOwnerReader(document, {
      editionSlug: 'tea',
      documentKey,
      variantKey: 'default',
    });
  expect(open(preface)).toMatchObject({ captureContext: { variantKey: 'default', sectionKey: 'preface' } });
  expect(open(preface, '1')).toMatchObject({ text, markdown: false, reason: 'identity-mismatch' });
  expect(open({ ...preface, projection: {} })).toMatchObject({ text: '', reason: 'owner-group-missing' });
});
