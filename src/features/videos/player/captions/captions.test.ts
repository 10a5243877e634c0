import { breakCaption, placeCaption } from './captionPlace';
import { captionLabel, cueAt, nextCaptionLanguage, parseTimestamp, parseVtt } from './captions';

test.each([
  ['01:02.5', 62.5],
  ['00:01:02,250', 62.25],
  ['100:00:00.000', 360000],
  ['00:75.000', 75],
  ['1:02:03.000', null],
  ['00:01:02', null],
  ['00:01:02.0005', null],
])('the timestamp %s is %s', (text, seconds) => {
  expect(parseTimestamp(text)).toBe(seconds);
});

const FILE = [
  'WEBVTT',
  'NOTE Nothing of this is shown',
  '00:00:05.000 --> 00:00:06.000\n最后',
  'intro\n00:00:01.000 --> 00:00:03.000 align:start position:10%\n<v 讲者>你好\n<b>世界</b></v>',
  '00:00:02.000 --> 00:00:05.000\n重叠',
  '00:00:04.000 --> 00:00:02.000\n倒着走',
  '00:00:04.000 --> soon\n没有结尾',
  '00:00:04.000 --> 00:00:05.000\n<i></i>',
];

test.each(['\n', '\r\n', '\r'])(
  'the valid cues of a caption file with the line end %j are sorted',
  (lineEnd) => {
    const cues = parseVtt(FILE.join('\n\n').replaceAll('\n', lineEnd));
    expect(cues).toEqual([
      { startSec: 1, endSec: 3, text: '你好\n世界' },
      { startSec: 2, endSec: 5, text: '重叠' },
      { startSec: 5, endSec: 6, text: '最后' },
    ]);
    const shown = [0.9, 2.5, 3, 5, 6].map((second) => cueAt(cues, second)?.text);
    expect(shown).toEqual([undefined, '你好\n世界', '重叠', '最后', undefined]);
  },
);

test.each([
  ['Q&amp;A', 'Q&A'],
  ['&gt;&gt; 请讲', '>> 请讲'],
  ['<i>&lt;i&gt;</i>', '<i>'],
  ['&amp;lt;', '&lt;'],
  ['&#39;&quot;&hellip;&#x201C;&#150;', '\'"…“–'],
  ['&#9999999;&#0;&#xd800;', '���'],
  ['&nothing; &copy', '&nothing; &copy'],
])('the cue %s shows %s', (cue, text) => {
  expect(parseVtt(`00:01.000 --> 00:02.000\n${cue}`)).toEqual([{ startSec: 1, endSec: 2, text }]);
});

test.each([
  ['a missing line', '00:01.000 --> 00:02.000\n一\n00:02.000 --> 00:03.000\n二', ['一', '二']],
  ['a number', '1\n00:01.000 --> 00:02.000\n一\n\u3000\n2\n00:02.000 --> 00:03.000\n二', ['一', '二']],
  ['a name', '00:01.000 --> 00:02.000\n一\n \nintro\n00:02.000 --> 00:03.000\n二', ['一', '二']],
  ['other arrows', '00:01.000 --> 00:02.000\n一 --> 二\n \n三', ['一 --> 二\n三']],
])('without an empty line between them, cues with %s are read', (_, file, texts) => {
  expect(parseVtt(file).map(({ text }) => text)).toEqual(texts);
});

test('a malicious cue does not slow down the parser', () => {
  const text = '<'.repeat(1_000_000);
  expect(parseVtt(`00:01.000 --> 00:02.000\n${text}`)).toEqual([{ startSec: 1, endSec: 2, text }]);
});

test('the caption button switches from "off" through all languages and back', () => {
  const first = nextCaptionLanguage(null);
  const second = nextCaptionLanguage(first);
  expect([first, second, nextCaptionLanguage(second)]).toEqual(['zh-Hans', 'en', null]);
  expect([first, second, null].map(captionLabel)).toEqual(['中文', '英文', '关闭']);
});

// At this size, a Chinese character is 10 points wide and a Latin one 4.5. The spare width is 20 points.
test.each([
  ['天还没有亮。', 1, 80],
  ['天还没有亮。我们坐在山的对面，等它出来。', 2, 120],
  ['天亮了。\n星星没有走，是天变亮了，你看，你看。', 3, 110],
  ['It is not light yet, and we wait for it.', 2, 110],
])('%j breaks into lines of about equal length', (text, lines, width) => {
  expect(breakCaption(text, 10, 150)).toEqual({ lines, width: expect.closeTo(width) });
  expect(breakCaption(text, 10, 60).width).toBeLessThanOrEqual(60);
});

test.each([
  ['天亮了。', 'below', 1],
  ['天还没有亮。我们坐在山的对面，等它出来。', 'on the video', 1],
  ['天还没有亮。我们坐在山的对面，等它出来，看它慢慢变亮，变得温暖起来，好不好？', 'on the video', 0.9],
])('%j is shown %s, with text scaled by %d', (text, name, textScale) => {
  const fit = placeCaption(text, { fontSize: 10, lineHeight: 15 }, [
    { name: 'below', width: 150, height: 20 },
    { name: 'on the video', width: 180, height: 30 },
  ]);
  expect(fit.place.name).toBe(name);
  expect(fit.textScale).toBeCloseTo(textScale);
});
