import { createSseParser, type SseFrame } from './sseParser';

const frame = (given: Partial<SseFrame>): SseFrame => ({
  id: null,
  event: null,
  data: '',
  retryMs: null,
  ...given,
});

const LONG = '长'.repeat(50);

const cases: [string, string, SseFrame[]][] = [
  ['data', 'data: a\n\n', [frame({ data: 'a' })]],
  ['several data lines', 'data:a\ndata\ndata:  b\n\n', [frame({ data: 'a\n\n b' })]],
  [
    'an event name without data',
    'event: reset\n\nevent\n\n',
    [frame({ event: 'reset' }), frame({ event: '' })],
  ],
  [
    'an ID that stays until the next valid one',
    'id: 7\n\ndata: a\n\nid: 8 9\ndata: b\n\nid\ndata: c\n\n',
    [frame({ id: '7', data: 'a' }), frame({ id: '7', data: 'b' }), frame({ id: '', data: 'c' })],
  ],
  [
    'a retry time, if it is a whole number',
    'retry: 25\nretry: 2.5\nretry: -1\ndata: a\n\ndata: b\n\n',
    [frame({ data: 'a', retryMs: 25 }), frame({ data: 'b', retryMs: 25 })],
  ],
  [
    'other lines, which are ignored',
    '\n\n: ping\nnews: x\ndatum\nevents: x\ndata: a\n\n',
    [frame({ data: 'a' })],
  ],
  [
    'a stream that ends in the middle of an event',
    `event: message\ndata: ${LONG}`,
    [frame({ event: 'message', data: LONG })],
  ],
];

describe.each([
  ['LF', '\n'],
  ['CR LF', '\r\n'],
  ['CR', '\r'],
])('lines ended by %s', (_name, lineEnd) => {
  test.each(cases)('%s, wherever the chunks are cut', (_case, text, frames) => {
    const bytes = new TextEncoder().encode(text.replaceAll('\n', lineEnd));
    for (let size = 1; size <= bytes.length; size += 1) {
      const parser = createSseParser();
      const seen: SseFrame[] = [];
      for (let at = 0; at < bytes.length; at += size)
        seen.push(...parser.feed(bytes.subarray(at, at + size)));
      expect([...seen, ...parser.flush()]).toEqual(frames);
      expect(parser.heartbeats).toBe(text.includes(': ping') ? 1 : 0);
    }
  });
});

test('an event is returned with the blank line that ends it, not earlier', () => {
  const parser = createSseParser();
  const counts = ['da', 'ta: a\r', '\n', '\r', '\n', 'data: b\n\n'].map((chunk) => parser.feed(chunk).length);
  expect(counts).toEqual([0, 0, 0, 1, 0, 1]);
  expect(parser.flush()).toEqual([]);
});
