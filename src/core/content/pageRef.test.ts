import { parsePageRefKey } from '@/core/contract/pageRef';
import { archivePageRef, decodePageRef } from './pageRef';

// The page reference, whether a route may contain it, and whether the server could have created it.
test.each([
  ['archive:aB3_-678901', true, true],
  ['archive:aB3_-67890', false, false],
  ['wiki:呼吸', true, true],
  ['wiki:cafe\u0301', true, false],
  ['wiki:a b', true, false],
  ['scripture:a:b', true, false],
  ['ebook:on-sitting-2', true, true],
  ['ebook:On--Sitting', true, false],
  ['wiki:', false, false],
  [':a', false, false],
  ['video:a', false, false],
  ['Wiki:a', false, false],
])('page reference %s: allowed in a route %s, valid for the server %s', (text, readable, issued) => {
  expect(decodePageRef(text) !== null).toBe(readable);
  expect(parsePageRefKey(text) !== null).toBe(issued);
});

test('an archive item without a YouTube ID gets the one from its watch links', () => {
  const watchSources = [
    { provider: 'bilibili', videoId: 'BV1xx411c7mD' },
    { provider: 'youtube', videoId: 'aB3_-678901' },
  ];
  const ref = { surface: 'archive', pageId: 'aB3_-678901' };
  expect(archivePageRef({ youtubeVideoId: '', watchSources })).toEqual(ref);
  expect(archivePageRef({ watchSources: watchSources.slice(0, 1) })).toBeNull();
});
