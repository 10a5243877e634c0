import { act } from 'react';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import { openApp } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { markRead } from '../readMarks';
import { useReadMark } from './useReadMark';

let mockIsForeground = false;
jest.mock('@/ui/hooks', () => ({ useIsForeground: () => mockIsForeground }));
jest.mock('../readMarks', () => ({ markRead: jest.fn().mockResolvedValue(null) }));

const from = (direction: string, id: string, state = 'visible') =>
  ({ id, direction, state }) as MessagingMessage;
const waitLong = () => act(() => jest.advanceTimersByTimeAsync(5 * 60_000));

beforeEach(() => {
  jest.useFakeTimers();
  jest.mocked(markRead).mockClear();
  openApp();
});

test('nothing is marked as read while the app is in the background, and a lost request is retried', async () => {
  jest.mocked(markRead).mockRejectedValueOnce('lost');
  const messages = [from('peer', 'hello')];
  const conversation = { conversationRef: 'suqing', unreadCount: 1, messages, focused: true };
  const mark = await renderHook(useReadMark, conversation);
  await waitLong();
  expect(markRead).not.toHaveBeenCalled();

  mockIsForeground = true;
  await mark.update({ ...conversation });
  await waitLong();
  await waitLong();
  expect(markRead).toHaveBeenCalledTimes(2);
});

test.each(['before', 'after'])(
  'a conversation that the user marks as unread %s the request fails stays unread',
  async (when) => {
    mockIsForeground = true;
    let fail = () => {};
    jest.mocked(markRead).mockImplementationOnce(
      () =>
        new Promise((_, reject) => {
          fail = () => reject('lost');
        }),
    );
    const messages = [from('peer', 'hello')];
    const conversation = { conversationRef: 'suqing', unreadCount: 1, messages, focused: true };
    const mark = await renderHook(useReadMark, conversation);
    await act(() => jest.advanceTimersByTimeAsync(50));
    if (when === 'before') mark.result.keepUnread();
    await act(async () => fail());
    if (when === 'after') mark.result.keepUnread();
    await waitLong();
    expect(markRead).toHaveBeenCalledTimes(1);
  },
);

test.each([
  [
    'the newest message of the other user',
    [from('peer', 'hello'), from('peer', 'oh', 'recalled'), from('self', 'hi')],
    'hello',
  ],
  [
    'the last message, if the other user has not written anything',
    [from('self', 'hi'), from('self', 'there?')],
    'there?',
  ],
])('a conversation is marked as read up to %s', async (_which, messages, id) => {
  mockIsForeground = true;
  await renderHook(useReadMark, { conversationRef: 'suqing', unreadCount: 1, messages, focused: true });
  await waitLong();
  expect(jest.mocked(markRead).mock.calls).toEqual([['suqing', id]]);
});
