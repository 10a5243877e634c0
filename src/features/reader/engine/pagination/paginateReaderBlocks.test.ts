import type { ReaderBlock } from '../block';
import { readerInlineText } from '../markup/inline';
import type { ReaderPage } from '../page';
import { parseReaderDocument } from '../parseReaderDocument';
import { pageForRatio, pageRatio } from './pagePlaces';
import { paginateReaderBlocks } from './paginateReaderBlocks';
import { readerLineEnd } from './readerLineEnd';

type Options = Parameters<typeof paginateReaderBlocks>[1];

const OPTIONS: Options = {
  width: 390,
  height: 560,
  fontSize: 24,
  lineHeight: 1.75,
  letterSpacing: 0,
  pageWidth: 'medium',
  pagePaddingVerticalPx: 16,
  bottomSafetyPx: 12,
  paragraphSpacingPx: 16,
};
/** The height that a page has for its blocks with these options. */
const HEIGHT = 516;

const paragraphs = [
  '河边的灯一盏一盏亮起来。🏮'.repeat(40),
  '# 标题',
  '水。',
  'A quiet word, said once. '.repeat(30),
];
const TEXT = [...paragraphs, ...paragraphs, ...paragraphs].join('\n');
const blocks = parseReaderDocument(TEXT);

/** The measured lines of the first paragraph. */
const LINES_OF_SEVEN = new Map(Array.from({ length: 50 }, (_, line) => [line * 7, line * 7 + 7]));

const wordsOf = (items: { block: ReaderBlock }[]) =>
  items.map(({ block }) => ('inline' in block ? readerInlineText(block.inline) : '')).join('');
const paginate = (options: Partial<Options> = {}, text = blocks) =>
  paginateReaderBlocks(text, { ...OPTIONS, ...options });
const heightOf = (page: ReaderPage) => page.items.reduce((sum, { gap, height }) => sum + gap + height, 0);

test.each([
  ['by default', {}],
  ['in large text', { fontSize: 32, lineHeight: 2.4, fontScale: 2 }],
  ['on a page lower than a line', { height: 40 }],
  ['with measured lines that are shorter', { measured: { ends: LINES_OF_SEVEN, changedUntil: 350 } }],
  ['with a page that starts in the middle of a paragraph', { firstInView: 123 }],
])('no text is lost or repeated: %s', (_, options) => {
  const pages = paginate(options);
  expect(pages.length).toBeGreaterThan(5);
  expect(pages.map(({ items }) => wordsOf(items)).join('')).toBe(TEXT.replaceAll('\n', ''));
  for (const [index, page] of pages.entries()) {
    expect(page.start).toBe(pages[index - 1]?.end ?? 0);
    if (page.items.length > 1) expect(heightOf(page)).toBeLessThanOrEqual(HEIGHT);
    // The offsets of a selection on this page have to match the source.
    for (const { block, whole, from } of page.items) {
      const words = wordsOf([{ block }]);
      expect(readerInlineText(whole).slice(from, from + words.length)).toBe(words);
      const source = [...TEXT].slice('inline' in block ? block.sourceScalarStart : 0).join('');
      expect(source.startsWith(readerInlineText(whole))).toBe(true);
    }
  }
});

test('the visible page keeps its first character when the size of the text or the page changes', () => {
  const inView = paginate()[6];
  const first = wordsOf(inView?.items ?? []).slice(0, 20);
  let place = inView?.start ?? 0;
  for (const change of [{ fontSize: 14 }, { height: 700 }, { fontScale: 1.6 }, { width: 800 }, {}]) {
    const pages = paginate({ ...change, firstInView: place });
    const page = pages.find(({ start }) => start === place);
    expect(wordsOf(page?.items ?? [])).toMatch(new RegExp(`^${first}`));
    place = page?.start ?? 0;
  }
});

test('blocks that cannot be split move to a page with enough space, and text fills the rest', () => {
  const markup = [
    '水。'.repeat(60),
    '# 标题',
    '|a|b|\n|-|-|\n|c|d|\n|e|f|',
    '水。',
    `\`\`\`\n${'x\n'.repeat(30)}\`\`\``,
    '---',
    '![](x)',
  ];
  const pages = paginate({}, parseReaderDocument(markup.join('\n\n'), { markdown: true }));
  expect(pages.map(({ items }) => items.map(({ block, height }) => `${block.kind} ${height}`))).toEqual([
    ['paragraph 420'],
    ['heading 53', 'table 243', 'paragraph 42'],
    ['code 516'],
    ['divider 32', 'image 164'],
  ]);
});

test('a long table below a heading shrinks to the rest of the page', () => {
  const markup = ['水。'.repeat(60), '# 标题', `|a|b|\n|-|-|${'\n|c|d|'.repeat(20)}`].join('\n\n');
  const [, last, ...more] = paginate({}, parseReaderDocument(markup, { markdown: true }));
  expect(last?.items.map(({ block }) => block.kind)).toEqual(['heading', 'table']);
  expect([last && heightOf(last), more]).toEqual([HEIGHT, []]);
});

test('the last line of a paragraph is not left alone on a page', () => {
  const lines = parseReaderDocument('水'.repeat(13 * 13));
  expect(paginate({}, lines).map(heightOf)).toEqual([11 * 42, 2 * 42]);
});

test.each([
  ['words stay whole', 'a quiet word', 5, ['a quiet ', 'word']],
  ['words longer than a line are split', 'unquiet', 2.5, ['unqu', 'iet']],
  ['punctuation stays with its sentence', '他说：“来。”走了', 4, ['他说：', '“来。”', '走了']],
  ['emoji stay whole', '一👩‍👧二三', 2.2, ['一👩‍👧', '二三']],
  ['line breaks are kept', '一\n\n二\n', 9, ['一\n', '\n', '二\n']],
])('%s', (_, text, units, lines) => {
  const found: string[] = [];
  for (let at = 0; at < text.length; at += found.at(-1)?.length ?? 0) {
    found.push(text.slice(at, readerLineEnd(text, at, units)));
  }
  expect(found).toEqual(lines);
});

test('positions are converted to page numbers and back', () => {
  expect(pageRatio(2, 4)).toBe(0.6667);
  expect([0, 0.5, 0.6667, 1, 7].map((ratio) => pageForRatio(ratio, 4))).toEqual([0, 2, 2, 3, 3]);
  expect([pageRatio(0, 1), pageForRatio(1, 1)]).toEqual([0, 0]);
  expect(paginate({}, [])).toMatchObject([{ items: [] }]);
});
