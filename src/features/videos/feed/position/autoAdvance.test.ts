import { nextInList, nextPlayableItemId } from './autoAdvance';

const item = (
  id: number,
  access: 'free' | 'members' = 'free',
  video: string | null = 'https://files/video.mp4',
) => ({
  id,
  access,
  links: { video, script: null, blog: null, wechat: null },
});
const withoutFile = (id: number) => item(id, 'free', null);

test.each([
  ['the next one', 1, [item(1), item(2), item(3)], 2],
  ['the first one, after the last one', 3, [item(1), item(2), item(3)], 1],
  ['the next one with a file', 1, [item(1), withoutFile(2), item(3)], 3],
  ['a members-only video without a file', 1, [item(1), item(2, 'members', null)], 2],
  ['the same one again, if no other can play', 1, [item(1), withoutFile(2), withoutFile(3)], 1],
  ['the first one that can play, if the ended one was removed', 9, [withoutFile(1), item(2)], 2],
  ['nothing, if none can play', 1, [withoutFile(1)], null],
  ['nothing in an empty list', null, [], null],
])('the next video to play is %s', (_, current, items, next) => {
  expect(nextPlayableItemId(current, items, true)).toBe(next);
});

test.each([
  ['a members video for a user who cannot watch it', false, [], 3],
  ['a video that has failed', true, [2], 3],
  ['all of them, if none can play', false, [1, 3], null],
])('autoplay skips %s', (_, canWatchMembers, failedIds, next) => {
  const items = [item(1), item(2, 'members'), item(3)];
  expect(nextPlayableItemId(1, items, canWatchMembers, failedIds)).toBe(next);
});

// "…" marks the videos that are not loaded, a number in brackets a members-only video, and "!" one that has failed.
test.each([
  ['1 2 3', 1, 'short', 2],
  ['1 2 3', 3, 'short', 1],
  ['1 2 …', 1, 'short', 2],
  ['1 2 …', 2, 'short', 'after'],
  ['… 1 2 …', 2, 'short', 'after'],
  ['… 1 2', 1, 'short', 2],
  ['… 1 2', 2, 'short', 'before'],
  ['… 1 2', 2, 'long', 'firstPage'],
  ['1 2 …', 2, 'long', 'after'],
  // Those that cannot play are skipped, also at the end of the loaded ones.
  ['1 (2) 3 …', 1, 'short', 3],
  ['1 (2) …', 1, 'short', 'after'],
  ['… 1 (2)', 1, 'short', 'before'],
  ['1 2! 3! …', 3, 'short', 'after'],
  ['… 1 2!', 2, 'long', 'firstPage'],
  ['1 2! 3!', 3, 'short', 1],
  // A whole round has failed.
  ['1! 2! 3!', 3, 'short', null],
  ['1! 2! 3! …', 2, 'long', null],
  ['1! 2! (3) 4! …', 2, 'short', null],
  // After a whole round, the last video that has played comes again.
  ['1! 2! 3 4! …', 2, 'long', 3],
])('after "%s" at %s of a %s list, autoplay continues with %s', (list, currentId, length, expected) => {
  const videos = list.split(' ').filter((text) => text !== '…');
  const idIn = (text: string) => Number(text.replace(/\D/g, ''));
  const next = nextInList({
    currentId,
    items: videos.map((text) => item(idIn(text), text.startsWith('(') ? 'members' : 'free')),
    hasMoreBefore: list.startsWith('…'),
    hasMoreAfter: list.endsWith('…'),
    isLong: length === 'long',
    canWatchMembers: false,
    failedIds: videos.filter((text) => text.endsWith('!')).map(idIn),
  });
  expect(next).toBe(expected);
});
