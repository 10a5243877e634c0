import { nextPlayableItemId } from './autoAdvance';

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
  expect(nextPlayableItemId(current, items)).toBe(next);
});
