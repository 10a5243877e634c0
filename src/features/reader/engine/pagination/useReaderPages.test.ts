import { act } from 'react-test-renderer';
import { openApp } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { readerInlineText } from '../markup/inline';
import { parseReaderDocument } from '../parseReaderDocument';
import { addMeasuredLines, NO_LINES } from './measuredLines';
import { useReaderPages } from './useReaderPages';

const SIZE = { width: 390, height: 560, fontSize: 24 };
const options = { ...SIZE, lineHeight: 1.75, letterSpacing: 0, pageWidth: 'medium' } as const;
const TEXT = Array.from({ length: 300 }, (_, index) => `第 ${index} 盏灯在河边亮起来。`).join('');
const blocks = parseReaderDocument(TEXT);
const revised = parseReaderDocument(`（第 2 版，改正了几处错字。）\n${TEXT.replace('灯', '盏灯')}`);

test('the visible words stay when the page changes its size, and a stored position finds them again', async () => {
  openApp();
  const open = () =>
    renderHook(
      ({ text = blocks, ...size }: { text?: typeof blocks } & Partial<typeof SIZE>) =>
        useReaderPages(text, { ...options, ...size }),
      {},
    );
  const reader = await open();
  const firstWords = ({ result: { pages, index } } = reader) => {
    const block = pages[index]?.items[0]?.block;
    return block && 'inline' in block ? readerInlineText(block.inline).slice(0, 12) : '';
  };
  await act(async () => void reader.result.turnTo(7));
  const words = firstWords();
  for (const size of [{ height: 533 }, { height: 533, width: 360 }, { fontSize: 16 }, {}]) {
    await reader.update(size);
    expect(firstWords()).toBe(words);
  }

  const position = reader.result.positionOf(reader.result.index);
  await reader.update({ text: revised });
  expect(firstWords()).toBe(words);
  const later = await open();
  for (const text of [blocks, revised]) {
    await later.update({ text, fontSize: 32 });
    await act(async () => later.result.goTo(position));
    expect(firstWords(later)).toBe(words);
    await act(async () => void later.result.turnTo(0));
  }
  await act(async () => later.result.goTo({ ratio: 1 }));
  expect(later.result.index).toBe(later.result.pages.length - 1);
});

test('pages end where measured lines end, and a measured page does not change any more', async () => {
  openApp();
  let measured = NO_LINES;
  const reader = await renderHook(() => useReaderPages(blocks, { ...options, ...SIZE, measured }), undefined);
  const bounds = () => reader.result.pages.map(({ start }) => start);
  /** The device fits eleven characters into a line, where thirteen were estimated. */
  const measureLines = async (from: number, lines: number) => {
    const starts = Array.from({ length: lines + 1 }, (_, line) => line * 11);
    measured = addMeasuredLines(measured, { start: from, ends: false }, starts, lines * 11);
    await reader.update(undefined);
  };
  await measureLines(0, 14);
  expect(bounds().slice(0, 2)).toEqual([0, 13 * 11]);
  const next = bounds()[2];
  await measureLines(13 * 11, 14);
  expect(bounds().slice(0, 3)).toEqual([0, 13 * 11, 26 * 11]);
  expect(next).not.toBe(26 * 11);
});

test('turning back from the opening position shows full pages without gaps', async () => {
  openApp();
  const reader = await renderHook(() => useReaderPages(blocks, { ...options, ...SIZE }), undefined);
  await act(async () => reader.result.goTo({ ratio: 0, place: 1000 }));
  for (let index = reader.result.index; index > 0; index = reader.result.index) {
    const { start = 0 } = reader.result.pages[index] ?? {};
    await act(async () => void reader.result.turnTo(index - 1));
    const page = reader.result.pages[reader.result.index];
    expect(page?.items[0]?.lines).toHaveLength(13);
    expect(page?.end).toBeGreaterThanOrEqual(start);
  }
  expect(reader.result.pages[0]?.start).toBe(0);
});
