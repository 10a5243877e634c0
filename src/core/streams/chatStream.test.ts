import {
  assembledText,
  type ChatStreamEvent,
  type ChatStreamPart,
  initialChatStreamState,
  reduceEvent,
} from './chatStream';

const PARTS = {
  text: { type: 'text-delta', id: 't', delta: 'x' },
  finish: { type: 'finish' },
  error: { type: 'error', errorText: 'failed' },
  refusal: { type: 'data-gateway-refusal', data: { refusalText: 'no' } },
} satisfies Record<string, ChatStreamPart>;

const fold = (events: (keyof typeof PARTS | ChatStreamPart | ChatStreamEvent['kind'])[]) =>
  events
    .map((event): ChatStreamEvent => {
      if (typeof event === 'object') return { kind: 'part', part: event };
      if (event in PARTS) return { kind: 'part', part: PARTS[event as keyof typeof PARTS] };
      return { kind: event, error: null } as ChatStreamEvent;
    })
    .reduce(reduceEvent, initialChatStreamState);

test.each<[string, Parameters<typeof fold>[0]]>([
  ['idle', []],
  ['streaming', ['text']],
  ['done', ['text', 'finish']],
  ['done', ['text', 'done']],
  ['done', ['finish', 'transport-error']],
  ['refused', ['refusal', 'finish', 'done']],
  ['refused', ['refusal', 'text', 'done']],
  ['error', ['text', 'error', 'done']],
  ['uncertain', ['error', 'transport-error']],
  ['uncertain', ['text', 'transport-error', 'done']],
  ['aborted', ['text', 'finish', 'aborted', 'done']],
])('%s after %j', (status, events) => {
  expect(fold(events).status).toBe(status);
});

test('texts keep the order of their first appearance, and later parts delete nothing', () => {
  const state = fold([
    { type: 'start', messageId: 7, messageMetadata: { conversationId: 'c', modelUsed: 'big' } },
    { type: 'text-start', id: 'b' },
    { type: 'text-delta', id: 'b' },
    { type: 'text-delta', id: 'a', delta: '二' },
    { type: 'text-delta', id: 'b', delta: '一' },
    { type: 'text-delta', id: 'a', delta: '三' },
    { type: 'data-credit', data: { credits: 2, pending: true } },
    { type: 'data-credit', data: { credits: 1, pending: false } },
    { type: 'start' },
    'error',
    'aborted',
  ]);
  expect(assembledText(state)).toBe('一二三');
  expect(state).toMatchObject({
    messageId: '7',
    conversationId: 'c',
    modelUsed: 'big',
    textOrder: ['b', 'a'],
    credit: { credits: 1, pending: false },
    errorText: 'failed',
    errorCode: null,
    frames: 10,
  });
});
