import type { ResearchJob } from '@/core/contract/records/research';
import { TransportError } from '@/core/operations';
import type { ServerPages } from '@/ui/state/serverQuery';
import { aiRow, type ChatRow, researchRow, rowAccessibilityLabel, subtitleParts } from './chatRow';
import { combineLists, hasOwnFailure } from './combineLists';
import { mergeLists } from './mergeLists';
import { formatRowTime } from './rowTime';

const row = (key: string, hour: number | null, rest: Partial<ChatRow> = {}): ChatRow => ({
  key,
  kind: 'human',
  title: key,
  subtitle: '',
  timestamp: hour === null ? null : new Date(Date.UTC(2026, 3, 1, hour)).toISOString(),
  unread: 0,
  pinned: false,
  muted: false,
  route: '/',
  ...rest,
});

test.each([
  ['2026-04-15T00:01', '2026-04-14T23:59', '昨天 23:59'],
  ['2026-04-15T12:00', '2026-04-15T09:05', '09:05'],
  // The phone's clock is behind the server's.
  ['2026-04-15T23:59', '2026-04-16T00:01', '00:01'],
  ['2026-04-15T00:01', '2026-04-09T23:00', '星期四'],
  ['2026-04-15T23:59', '2026-04-08T00:00', '2026年4月8日'],
  ['2026-04-15T12:00', 'soon', ''],
])('at %s, the time %s is shown as "%s"', (now, time, text) => {
  expect(formatRowTime(time, new Date(now))).toBe(text);
});

test('while a list can load more, rows below its last row are held back', () => {
  const people = [row('pinned', 1, { pinned: true }), row('new', 9), row('old', 5)];
  const notices = [row('first', 8), row('second', 4), row('timeless', null)];
  const keys = (hasMorePeople: boolean, hasMoreNotices = false) =>
    mergeLists([
      { rows: people, canLoadMore: hasMorePeople },
      { rows: notices, canLoadMore: hasMoreNotices },
      { rows: [], canLoadMore: true },
      { rows: [{ ...people[2], title: 'a second copy' } as ChatRow], canLoadMore: false },
    ]).map(({ title }) => title);
  expect(keys(true)).toEqual(['pinned', 'new', 'first', 'old']);
  expect(keys(false)).toEqual(['pinned', 'new', 'first', 'old', 'second', 'timeless']);
  expect(keys(false, true)).toEqual(['pinned', 'new', 'first', 'old', 'second', 'timeless']);
});

test('a muted row shows its unread count as text, and names a voice message only once', () => {
  const voice = row('甲', 1, {
    muted: true,
    pinned: true,
    unread: 120,
    isVoice: true,
    subtitle: '[语音消息]',
  });
  expect(subtitleParts(voice)).toEqual({ prefix: '[99+条] ', voiceChip: '[语音消息]', text: '' });
  expect(subtitleParts({ ...voice, unread: 0 })).toEqual({ prefix: '', voiceChip: null, text: '[语音消息]' });
  expect(rowAccessibilityLabel(voice, '09:05')).toBe(
    '私信，甲，[语音消息]，120 条未读，免打扰，已置顶，09:05',
  );
});

test('a conversation without a title shows the name of its persona, and a research job shows its progress', () => {
  const talk = { id: 'a', title: null, persona: null, isPinned: false, lastMessageAt: null, updatedAt: null };
  const persona = { slug: 'tea', name: '茶友', description: '陪你等水开', inputPlaceholders: {} };
  const lines = ({ title, subtitle }: ChatRow) => `${title} / ${subtitle}`;
  expect(lines(aiRow(talk))).toBe('助理 / ');
  expect(lines(aiRow({ ...talk, title: ' \u3000', persona }))).toBe('茶友 / 陪你等水开');
  expect(lines(aiRow({ ...talk, title: ' 泡茶的水 ', persona }))).toBe('泡茶的水 / 茶友');

  const job = {
    id: 'r',
    title: '',
    query: '水从哪里来',
    phase: 'planning',
    isPinned: false,
    updatedAt: null,
  };
  const ofStatus = (status: string) => lines(researchRow({ ...job, status } as ResearchJob));
  expect(ofStatus('cancelling')).toBe('深度研究 · 水从哪里来 / 进行中 · 规划中');
  expect(ofStatus('succeeded')).toBe('深度研究 · 水从哪里来 / 报告已就绪');
  expect(ofStatus('budget_exceeded')).toBe('深度研究 · 水从哪里来 / 未完成');
});

test('combined lists fail, end and load more separately', () => {
  const unreachable = new TransportError('network');
  const refused = new Error('refused');
  const pages = (rest: Partial<ServerPages> = {}): ServerPages => ({
    data: [],
    error: null,
    isFetching: false,
    isPaused: false,
    refetch: jest.fn(),
    hasNextPage: false,
    isFetchingNextPage: false,
    isFetchNextPageError: false,
    fetchNextPage: jest.fn(),
    ...rest,
  });
  const waiting = pages({ data: undefined });
  const missing = pages({ data: undefined, error: refused });

  // As long as one list is missing, the combined list is not known to be empty.
  expect(combineLists([pages(), waiting], false)).toMatchObject({ data: undefined, error: null });
  expect(combineLists([missing, waiting], false)).toMatchObject({ data: undefined, error: null });
  expect(combineLists([pages(), missing], false)).toMatchObject({ data: undefined, error: refused });
  expect(combineLists([pages(), pages()], false).data).toBeDefined();
  for (const error of [refused, unreachable]) {
    const failed = pages({ data: undefined, error, failureReason: error });
    // The list has its own error line, and the rows of the others are not stale.
    const expected = { data: expect.anything(), error: null, failureReason: undefined };
    expect(combineLists([pages(), failed], true)).toMatchObject(expected);
  }
  expect([missing, pages({ error: refused }), pages({ error: unreachable })].map(hasOwnFailure)).toEqual([
    true,
    true,
    false,
  ]);

  const open = pages({ hasNextPage: true });
  const stuck = pages({ hasNextPage: true, error: unreachable, isFetchNextPageError: true });
  const both = combineLists([open, stuck], true);
  both.fetchNextPage();
  expect(both).toMatchObject({ hasNextPage: true, isFetchNextPageError: false, error: null });
  expect(
    [open.fetchNextPage, stuck.fetchNextPage].map((fetch) => (fetch as jest.Mock).mock.calls.length),
  ).toEqual([1, 0]);
  const alone = combineLists([pages(), stuck], true);
  alone.fetchNextPage();
  expect(alone.isFetchNextPageError).toBe(true);
  expect(stuck.fetchNextPage).toHaveBeenCalledTimes(1);
});
