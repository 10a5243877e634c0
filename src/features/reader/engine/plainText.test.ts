import {
  foldHorizontalWhitespaceScalars,
  normalizePlainTextV1,
  splitPlainTextPresentation,
} from './plainText';

test.each([
  ['', []],
  ['a\r\nb', ['a 0-1 none', 'b 3-4 hard-line']],
  ['a\r\rb\r\n\r\nc', ['a 0-1 none', 'b 3-4 paragraph', 'c 8-9 paragraph']],
  ['a\n \nb', ['a 0-1 none', '  2-3 hard-line', 'b 4-5 hard-line']],
  ['\n\n雨🌧停\n茶', ['雨🌧停 2-5 none', '茶 6-7 hard-line']],
  ['a\n', ['a 0-1 none']],
])('%j is split into paragraphs', (text, runs) => {
  const shown = splitPlainTextPresentation(text).map(
    (run) => `${run.text} ${run.start}-${run.end} ${run.breakBefore}`,
  );
  expect(shown).toEqual(runs);
});

test('repeated spaces and the encoding of accents do not count in comparisons', () => {
  expect(normalizePlainTextV1('\t\u3000茶 \u00a0 水 \r\n\n cafe\u0301')).toBe('茶 水\n\ncafé');
  expect(foldHorizontalWhitespaceScalars('茶\u00a0\u3000水\n')).toBe('茶  水\n');
});
