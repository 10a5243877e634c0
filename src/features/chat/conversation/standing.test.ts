import type { AiMessage } from '@/core/contract/records/assistant';
import type { Outline } from './outline';
import { type Fate, fateOf } from './question';
import { type Standing, standingOf } from './standing';

/** What begins with "q" is a question, the rest are replies. */
const history = (ids: string) =>
  ids.split(' ').map((id): AiMessage => {
    const role = id.startsWith('q') ? 'user' : 'assistant';
    return { id, role, content: '继续', creditsConsumed: null, ragSources: [], attachments: [] };
  });

test.each<[string, string, string | null, Fate]>([
  ['q1 a1', 'a1', null, 'missing'],
  ['q1 a1 q2', 'a1', null, 'unanswered'],
  ['q1 a1 q2 a2', 'a1', null, 'answered'],
  ['q1 a1 q-mine', 'a9', null, 'unanswered'],
  // The one before it was written anew, and has another id.
  ['q1 a9 q2 a2', 'a1', 'a2', 'answered'],
  ['q8 a8 q9 a9', 'a1', 'a2', 'answered'],
])('in "%s", the same words asked after %s, with the reply %s, are %s', (ids, after, replyId, fate) => {
  const question = { text: '继续', clientMessageId: 'q-mine', known: [after] };
  expect(fateOf(question, replyId, history(ids))).toBe(fate);
});

test.each<[string, Fate]>([
  ['q1 a1', 'missing'],
  ['q1 a2', 'answered'],
])('in "%s", a1 written anew without an answer is %s', (ids, fate) => {
  const question = { text: '继续', clientMessageId: 'q-mine', known: [], replaces: 'a1' };
  expect(fateOf(question, null, history(ids))).toBe(fate);
});

test.each<[Outline['ending'], Fate | null, Partial<Parameters<typeof standingOf>[0]>, Standing]>([
  [null, 'answered', { hasEnded: false }, 'streaming'],
  ['whole', 'missing', {}, 'answered'],
  ['refused', 'unanswered', {}, 'answered'],
  ['uncertain', null, { isReading: true }, 'looking'],
  ['uncertain', null, {}, 'open'],
  ['unsent', null, { outline: { ending: 'unsent', errorStatus: null, obstacle: '网络不可用' } }, 'lost'],
  ['uncertain', 'missing', {}, 'lost'],
  ['uncertain', 'unanswered', { mayStillCome: true }, 'looking'],
  ['uncertain', 'unanswered', {}, 'lost'],
  ['uncertain', 'answered', {}, 'answered'],
  ['failed', 'unanswered', { mayStillCome: true }, 'lost'],
  [
    'no-credits',
    null,
    { outline: { ending: 'no-credits', errorStatus: 402, obstacle: null }, isReading: true },
    'lost',
  ],
  [null, 'answered', { isBack: true }, 'answered'],
])('a reply that is %s, and %s in the history', (ending, fate, more, standing) => {
  const outline = { ending, errorStatus: null, obstacle: null };
  const plain = { outline, fate, hasEnded: true, isBack: false, isReading: false, mayStillCome: false };
  expect(standingOf({ ...plain, ...more })).toBe(standing);
});
