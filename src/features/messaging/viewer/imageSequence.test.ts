import type { MessagingAttachment, MessagingMessage } from '@/core/contract/records/messaging';
import { deriveMessageImageSequence, residentMessageImages } from './imageSequence';
import { messageImageItemLabel } from './imageTexts';
import { loadOlderUntilImage } from './loadOlderUntilImage';

const attachment = (id: string, change: Partial<MessagingAttachment> = {}): MessagingAttachment => ({
  id,
  kind: 'image',
  filename: `${id}.jpg`,
  contentType: 'image/jpeg',
  sizeBytes: 1,
  availability: 'ready',
  downloadable: true,
  ...change,
});

const message = (time: string, attachments: MessagingAttachment[], change = {}): MessagingMessage => ({
  id: `at ${time}`,
  conversationRef: 'c',
  direction: 'peer',
  state: 'visible',
  content: { text: '' },
  attachments,
  createdAt: `2026-02-01T${time}:00Z`,
  ...change,
});

const idsOf = (messages: MessagingMessage[]) =>
  deriveMessageImageSequence(messages).map(({ attachmentId }) => attachmentId);

test('images have the order of their messages, without duplicates and without those that cannot be shown', () => {
  expect(
    idsOf([
      message('10:00', [attachment('late'), attachment('twice')]),
      message('09:00', [attachment('first'), attachment('twice')]),
      message('09:00', [attachment('second')]),
      message('09:30', [attachment('recalled')], { state: 'recalled' }),
      message('09:30', [
        attachment('pending', { availability: 'pending' }),
        attachment('processing', { state: 'processing' }),
        attachment('voice', { kind: 'audio' }),
      ]),
    ]),
  ).toEqual(['first', 'twice', 'second', 'late']);
});

test('the current image is loaded first, then the older and the newer one next to it', () => {
  const items = deriveMessageImageSequence([
    message(
      '09:00',
      ['a', 'b', 'c'].map((id) => attachment(id)),
    ),
  ]);
  const around = [0, 1, 2, 5, -1].map((position) =>
    residentMessageImages(items, position).map(({ attachmentId }) => attachmentId),
  );
  expect(around).toEqual([['a', 'b'], ['b', 'a', 'c'], ['c', 'b'], [], []]);
});

test('the label of an image names its sender', () => {
  const [own, other, nameless] = deriveMessageImageSequence([
    message('09:00', [attachment('a')], { direction: 'self' }),
    message('09:01', [attachment('b')], { author: { displayName: '顾远', avatarUrl: null } }),
    message('09:02', [attachment('c')]),
  ]).map(messageImageItemLabel);
  expect(own).toMatch(/^图片，我发送的，\d\d:\d\d/);
  expect(other).toMatch(/^图片，来自 顾远，/);
  expect(nameless).toMatch(/^图片，来自 对方，/);
});

const words = [message('08:00', [])];
const picture = [message('08:00', [attachment('old')])];

test.each([
  ['exhausted', 1, [null]],
  ['exhausted', 2, [words, null]],
  ['no-images', 3, [words, words, words, picture]],
  ['found', 2, [words, picture]],
  ['failed', 1, []],
])('the search for older images ends as "%s" after %d pages', async (outcome, calls, pages) => {
  const load = jest.fn(async () => {
    const page = pages.shift();
    if (page === undefined) throw new Error('offline');
    return page;
  });
  expect(await loadOlderUntilImage(load)).toBe(outcome);
  expect(load).toHaveBeenCalledTimes(calls);
});
