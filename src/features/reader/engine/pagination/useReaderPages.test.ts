import { act } from 'react-test-renderer';
import { openApp } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { readerInlineText } from '../markup/inline';
import { parseReaderDocument } from '../parseReaderDocument';
import { useReaderPages } from './useReaderPages';

const SIZE = { width: 390, height: 560, fontSize: 24, unitsPerLineScale: 1 };
const options = { ...SIZE, lineHeight: 1.75, letterSpacing: 0, pageWidth: 'medium' } as const;
const TEXT = Array.from({ length: 300 }, (_, index) => `第 ${index} 盏灯在河边亮起来。`).join('');
const blocks = parseReaderDocument(TEXT);
const revised = parseReaderDocument(`（第 2 版，改正了几处错字。）\n${TEXT.replace('灯', '盏灯')}`);

test('a reader stays with the words in view while the page changes its size, and finds them again later', async () => {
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
  await act(async () => reader.result.turnTo(7));
  const words = firstWords();
  for (const size of [{ height: 533 }, { height: 533, unitsPerLineScale: 0.86 }, { fontSize: 16 }, {}]) {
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
    await act(async () => later.result.turnTo(0));
  }
  await act(async () => later.result.goTo({ ratio: 1 }));
  expect(later.result.index).toBe(later.result.pages.length - 1);
});
