import { type FeedIntentParams, readFeedIntent } from './feedIntent';

const valid: FeedIntentParams = { requestId: 'a', playlistId: '0', archiveId: '12' };
const intent = { requestId: 'a', playlistId: 0, archiveId: 12 };

test.each<[string, FeedIntentParams, object | null]>([
  ['a video of a playlist', valid, intent],
  ['an episode', { ...valid, episodeNumber: '7' }, { ...intent, episodeNumber: 7 }],
  ['a video without an episode number', { ...valid, episodeNumber: '0' }, intent],
  ['nothing, without a request ID', { ...valid, requestId: undefined }, null],
  ['nothing, in the playlist of all videos', { ...valid, playlistId: '-1' }, null],
  ['nothing, without a playlist', { ...valid, playlistId: undefined }, null],
  ['nothing, without a video', { ...valid, archiveId: '' }, null],
])('a route requests %s', (_, params, expected) => {
  expect(readFeedIntent(params)).toEqual(expected);
});
