import {
  createMarkdownReader,
  parseSafeMarkdown,
  type SafeMarkdownBlock,
  safeMarkdownAccessibilityText,
} from './safeMarkdown';

/** Blocks in short: ¶ for a paragraph, # or • for a list, ‹› for code, {emphasis}, `code` and [label→target]. */
const inShort = (blocks: SafeMarkdownBlock[]): string[] => {
  const words = (inline: Extract<SafeMarkdownBlock, { kind: 'paragraph' }>['inline']) =>
    inline
      .map((piece) => {
        if (piece.kind === 'link') return `[${piece.label}→${piece.url}]`;
        const [open, close] = { text: ['', ''], code: ['`', '`'], emphasis: ['{', '}'] }[piece.kind];
        return `${open}${piece.value}${close}`;
      })
      .join('');
  return blocks.map((block) => {
    if (block.kind === 'code') return `‹${block.value}›`;
    if (block.kind === 'paragraph') return `¶${words(block.inline)}`;
    return (block.ordered ? '#' : '•') + block.items.map(words).join('|');
  });
};

test.each([
  ['nothing', '', []],
  ['blank lines', ' \n\u3000\n', []],
  ['paragraphs, and a line break in one', 'a\r\nb\n\nc', ['¶a\nb', '¶c']],
  ['what has no form of its own', '# a\n> b\n---\n|c|', ['¶# a\n> b\n---\n|c|']],

  ['a tag between words', 'a<br>b', ['¶ab']],
  ['a tag over several lines', 'a < b\n\nc > d', ['¶a  d']],
  ['a tag in code', '```\na<b>c\n```', ['‹ac›']],
  ['a "<" that stays', 'a < b\n\nc', ['¶a < b', '¶c']],

  ['code as it is', '  ```ts\n  *a*\n\n- b\n``` c\nd', ['‹  *a*\n\n- b›', '¶d']],
  ['code without an end', 'a\n```\nb\n', ['¶a', '‹b\n›']],
  ['empty code', '```\n```', ['‹›']],

  ['numbers that are counted anew', '10. a\n2. b', ['#a|b']],
  ['a year', '2026. 好年', ['#好年']],
  ['lists apart', '1. a\n\n1. b\n- c\n  + d\n* e', ['#a', '#b', '•c|d|e']],
  ['a list between lines', 'a\n-\u3000b\nc', ['¶a', '•b', '¶c']],
  ['what only looks like a list', '- \n1) a\n-b\n**c** d', ['¶- \n1) a\n-b\n{c} d']],
  ['an item of blanks', '-  ', ['• ']],

  ['forms within a line', 'a *b* __c__ `d*e*` [f](g) h', ['¶a {b} {c} `d*e*` [f→g] h']],
  ['a picture', 'a![b](c)d', ['¶abd']],
  ['forms without an end', '[a](b *c `d ![e', ['¶[a](b *c `d ![e']],
  ['an empty label, and an empty target', '[](a) [b]()', ['¶[→a] [b→]']],
  ['a label with brackets', '[a] [b](c)', ['¶[a] [b→c]']],
  ['underscores in a word', 'snake_case_name', ['¶snake{case}name']],
  ['marks of different length', '**a*\n\n****', ['¶*{a}', '¶****']],
  ['a link in an emphasis', '**[a](b)**', ['¶{[a](b)}']],
])('%s', (_case, markdown, expected) => {
  expect(inShort(parseSafeMarkdown(markdown))).toEqual(expected);
});

test('is read out without its marks', () => {
  const blocks = parseSafeMarkdown('a **b** [c](d)\n- e\n- `f`\n```\ng\n```');
  expect(safeMarkdownAccessibilityText(blocks)).toBe('a b c\ne，f\ng');
});

test('a text that grows reads at every step as if it had been there at once', () => {
  const marks = [
    '<',
    '>',
    '\n',
    '\n\n',
    '\r',
    '```',
    '- ',
    '1. ',
    '2',
    '.',
    ' ',
    'a',
    '*',
    '_',
    '`',
    '[b](c)',
  ];
  let dice = 7;
  const roll = (sides: number) => {
    dice = (dice * 48271) % 2147483647;
    return dice % sides;
  };
  for (let round = 0; round < 200; round += 1) {
    const read = createMarkdownReader();
    let text = '';
    for (let step = 0; step < 30; step += 1) {
      for (let count = roll(3); count >= 0; count -= 1) text += marks[roll(marks.length)];
      expect(JSON.stringify([text, read(text)])).toBe(JSON.stringify([text, parseSafeMarkdown(text)]));
    }
  }
});

test('blocks that are closed stay the same objects, and another text begins anew', () => {
  const read = createMarkdownReader();
  const [first] = read('a\n\n- b');
  const [still, list] = read('a\n\n- b\n- c\n\nd');
  expect(still).toBe(first);
  expect(read('a\n\n- b\n- c\n\nd e')[1]).toBe(list);
  expect(inShort(read('b'))).toEqual(['¶b']);
});
