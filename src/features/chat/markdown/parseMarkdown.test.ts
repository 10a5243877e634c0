import { createBlockGroups } from './createBlockGroups';
import {
  createMarkdownParser,
  parseSafeMarkdown,
  type SafeMarkdownBlock,
  safeMarkdownAccessibilityText,
} from './parseMarkdown';

/**
 * Writes blocks in short: ¶ for a paragraph, the markers of a list, ‹› for code, {emphasis}, `code` and [label→target].
 */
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
    return block.items.map(({ marker, inline }) => marker + words(inline)).join('|');
  });
};

test.each([
  ['nothing', '', []],
  ['blank lines', ' \n\u3000\n', []],
  ['paragraphs, and a line break in one', 'a\r\nb\n\nc', ['¶a\nb', '¶c']],
  ['unsupported Markdown', '# a\n> b\n---\n|c|', ['¶# a\n> b\n---\n|c|']],

  ['tags and comments', '<b>a</b><br/>b<!-- c > d --><img src="e">\n<div>\nf', ['¶a\nb', '¶f']],
  ['line breaks written as tags', 'a<br>\nb\n- c<br>d<br>', ['¶a\nb', '•c\nd']],
  ['prices', '价格：<100 元的便宜，>500 元的贵', ['¶价格：<100 元的便宜，>500 元的贵']],
  ['comparisons', 'a<b 且 b>c\n\n<p 值> < d', ['¶a<b 且 b>c', '¶<p 值> < d']],
  ['types and placeholders', 'Array<string> <姓名> <your_name>', ['¶Array<string> <姓名> <your_name>']],
  [
    'words with the names of rarer tags',
    'Set<Source> <title> <input> <!DOCTYPE html>',
    ['¶Set<Source> <title> <input> <!DOCTYPE html>'],
  ],
  ['a tag over two lines', 'a <b\nclass="c">d</b>\n\n<img\nsrc="e">\n\nf', ['¶a d', '¶f']],
  ['a tag that is shown as text', '\\<br/>`` `<b>` ``', ['¶<br/>` `<b>` `']],
  [
    'characters written as references',
    '&lt;b&gt;&nbsp;*&ldquo;* &amp;lt; \\&lt; `&lt;` [&#39;](&amp;) &x;',
    ["¶<b>\u00a0{“} &lt; &lt; `&lt;` ['→&amp;] &x;"],
  ],
  ['tags in code', '`<b>`\n```\n<p>a</p>\n```', ['¶`<b>`', '‹<p>a</p>›']],

  ['marks and lists inside code', '  ```ts\n  *a*\n\n- b\n``` c\nd', ['‹  *a*\n\n- b›', '¶d']],
  ['code without an end', 'a\n```\nb\n', ['¶a', '‹b\n›']],
  ['empty code', '```\n```', ['‹›']],
  ['code on one line', 'a\n```今晚早点睡```\nb', ['¶a\n`今晚早点睡`\nb']],
  ['code that contains fences', '````md\n```js\na\n```\n````\nb', ['‹```js\na\n```›', '¶b']],
  ['a longer fence at the end', '```\na\n`````\nb', ['‹a›', '¶b']],

  ['numbered steps with bullets between them', '1. a\n- b\n2. c\n\n10. d', ['1.a', '•b', '2.c', '10.d']],
  ['a year', '1998. 那一年', ['1998.那一年']],
  ['separate lists', '1. a\n\n1. b\n- c\n  + d\n* e', ['1.a', '1.b', '•c|•d|•e']],
  ['a list between lines', 'a\n-\u3000b\nc', ['¶a', '•b', '¶c']],
  ['what only looks like a list', '- \n1) a\n-b\n**c** d', ['¶- \n1) a\n-b\n{c} d']],
  ['an item of spaces', '-  ', ['• ']],

  ['marks within a line', 'a *b* __c__ `d*e*` [f](g) h', ['¶a {b} {c} `d*e*` [f→g] h']],
  ['an image', 'a![b](c)d', ['¶abd']],
  ['marks without an end', '[a](b *c `d ![e', ['¶[a](b *c `d ![e']],
  ['an empty label, and an empty target', '[](a) [b]()', ['¶[→a] [b→]']],
  ['a label with brackets', '[a] [b](c)', ['¶[a] [b→c]']],
  ['marks in words', 'user_name 和 __a_b__，文件_名称_一', ['¶user_name 和 {a_b}，文件_名称_一']],
  [
    'multiplications',
    '2*3*4=24，2 * 3 * 4，(a+b)*c*(d)，单价*数量*2',
    ['¶2*3*4=24，2 * 3 * 4，(a+b)*c*(d)，单价*数量*2'],
  ],
  ['powers', '2**3 是 *8*，3**2 是**九**，a__b 是 _c_。', ['¶2**3 是 {8}，3**2 是{九}，a__b 是 {c}。']],
  [
    'escaped marks',
    '\\*a\\* *b\\*c* 1\\. \\[d\\](e) C:\\temp \\\\pc',
    ['¶*a* {b*c} 1. [d](e) C:\\temp \\\\pc'],
  ],
  ['marks of different length', '**a*\n\n****\n\n***b***', ['¶*{a}', '¶****', '¶{b}']],
  ['a link in an emphasis', '**[a](b)**', ['¶{[a](b)}']],
])('%s', (_case, markdown, expected) => {
  expect(inShort(parseSafeMarkdown(markdown))).toEqual(expected);
});

test.each([
  ['a [b', '¶a [b'],
  ['a [b](https://c', '¶a b'],
  ['a ![b](c', '¶a b'],
  ['[a](b) **c', '¶[a→b] {c}'],
  ['a *b `c', '¶a *b `c'],
  ['- **a\n- **b', '•**a|•{b}'],
])('while more text is arriving, %j becomes %s', (markdown, expected) => {
  expect(inShort(createMarkdownParser()(markdown, true))).toEqual([expected]);
});

test('screen readers get the text without its marks', () => {
  const blocks = parseSafeMarkdown('a **b** [c](d)\n- e\n- `f`\n3. g\n```\nh\n```');
  expect(safeMarkdownAccessibilityText(blocks)).toBe('a b c\ne，f\n3. g\nh');
});

test('every step of a growing text gives the same result as parsing it at once', () => {
  const marks = [
    '<b',
    '>',
    '<!--',
    '\\\\',
    '\n',
    '\n\n',
    '\r',
    '```',
    '````',
    '&l',
    't;',
    '\n class="c"',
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
    const read = createMarkdownParser();
    let text = '';
    for (let step = 0; step < 30; step += 1) {
      for (let count = roll(3); count >= 0; count -= 1) text += marks[roll(marks.length)];
      const isPartial = roll(3) > 0;
      const atOnce = createMarkdownParser()(text, isPartial);
      expect(JSON.stringify([text, read(text, isPartial)])).toBe(JSON.stringify([text, atOnce]));
    }
  }
});

test('the earlier items of a growing list stay the same objects', () => {
  const read = createMarkdownParser();
  const items = (text: string) => read(text).flatMap((block) => (block.kind === 'list' ? block.items : []));
  const [first] = items('- a\n- b');
  const grown = items('- a\n- bc\n- d');
  expect(grown[0]).toBe(first);
});

test('finished blocks stay the same objects, and another text is parsed from its start', () => {
  const read = createMarkdownParser();
  const [first] = read('a\n\n- b');
  const [still, list] = read('a\n\n- b\n- c\n\nd');
  expect(still).toBe(first);
  expect(read('a\n\n- b\n- c\n\nd e')[1]).toBe(list);
  expect(inShort(read('b'))).toEqual(['¶b']);
});

test('while a long text grows, only its last group of blocks changes', () => {
  const read = createMarkdownParser();
  const divide = createBlockGroups();
  const text = Array.from({ length: 40 }, (_, index) => `第 ${index} 段`).join('\n\n');
  const before = divide(read(text));
  const after = divide(read(`${text}，还没有写完`));
  expect(after.flat()).toHaveLength(40);
  expect(after.map((group, index) => group === before[index])).toEqual([true, true, true, false]);
});
