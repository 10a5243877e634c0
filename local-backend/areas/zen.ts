import { YOUTUBE_WEB_HOST } from '@/core/contract/origins';
import type { ZenManifestTrack } from '@/core/contract/records/zen';
import { defineArea, defineState } from '../area';
import { mediaUrl } from '../staticFiles';

/** Duration of media/track-1.m4a and the following ones, in seconds. */
const RECORDINGS = [120, 108, 150, 132, 96, 180];

/** Oldest first. Recordings are used more than once, so that the list is long enough to scroll. */
const TITLES = [
  ['拇指琴的早晨'],
  ['铜钵七声'],
  ['潮水来去'],
  ['屋檐听雨'],
  ['晚钟'],
  ['长夜灯火'],
  ['竹林里的风铃'],
  ['钵声绕梁'],
  ['退潮之后', '沙滩慢慢亮起来'],
  ['雨停以前'],
  ['石阶与薄雾'],
  ['星图'],
  ['给睡不着的人', '拇指琴慢板'],
  ['呼吸之间'],
  ['夜航'],
];

function createTrack(titleLines: string[], index: number): ZenManifestTrack {
  const episode = index + 1;
  const recording = index % RECORDINGS.length;
  const youtubeVideoId = `Jinglan_${String(episode).padStart(3, '0')}`;
  return {
    id: `zen-${episode}`,
    title: titleLines.join(''),
    titleLines,
    audioUrl: mediaUrl(`track-${recording + 1}.m4a`),
    coverUrl: mediaUrl(`cover-${recording + 1}.jpg`),
    durationSec: RECORDINGS[recording],
    episode,
    youtubeVideoId,
    youtubeWatchUrl: `https://${YOUTUBE_WEB_HOST}/watch?v=${youtubeVideoId}`,
  };
}

/** Newest first. */
const tracks = defineState(() => TITLES.map(createTrack).reverse());

export const zenArea = defineArea({
  state: tracks,
  handlers: {
    getZenMusicPlaylist: ({ state }) => ({
      brand: { nameZh: '静澜', slogan: '慢下来，听一会儿' },
      trackCount: tracks(state).length,
      tracks: tracks(state),
    }),
    getZenMusicPlaylistStatus: ({ state }) => ({
      trackCount: tracks(state).length,
      latestTrackId: tracks(state)[0]?.id,
    }),
  },
  controls: {
    /** Publishes a new track at the top of the list. */
    publishZenTrack(state) {
      const list = tracks(state);
      list.unshift(createTrack([`新曲 ${list.length + 1}`], list.length));
    },
  },
});
