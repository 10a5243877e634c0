import { setTimeout } from 'node:timers/promises';
import { NATIVE_PLAYBACK_CAPTION_LANGUAGES } from '@/core/contract/content';
import {
  BILIBILI_WEB_HOST,
  PUBLIC_FILES_HOST,
  YOUTUBE_IMAGE_HOST,
  YOUTUBE_SHORT_HOST,
} from '@/core/contract/origins';
import { mapRoleToPlaylist } from '@/core/contract/playlists';
import type { ArchiveItem, ArchiveWatchSource } from '@/core/contract/records/videos';
import { textContent } from '../bytes';
import { CLIP_CAPTIONS, type Clip } from '../captions';
import { type Content, mediaFile, type StaticFiles } from '../staticFiles';
import { scriptUrl, TRANSCRIBED_VIDEOS, TRANSCRIPTS } from './transcripts';
import { episodesOf, SAMPLE_SERIES } from './videoSeries';

const DAY_MS = 24 * 60 * 60 * 1000;

export interface SampleVideo {
  item: ArchiveItem;
  youtubeVideoId: string;
  /** The clip in media/ that the video shows. */
  clip: Clip;
  /** The file at the video's URL, or the stream. Null when it is missing. */
  content: Content | null;
  captionLanguages: string[];
}

type VideoSeed = Pick<ArchiveItem, 'title' | 'publishedAt'> & {
  playlistId: number;
  /** Counted from 1 within the playlist. Captions and sources depend on it. */
  number: number;
  youtubeVideoId: string;
  clip: Clip;
  access?: ArchiveItem['access'];
  content?: Content | null;
  /** Only available from the other providers. */
  isElsewhere?: boolean;
};

function createVideo(seed: VideoSeed): SampleVideo {
  const { playlistId, number, youtubeVideoId, title, clip, publishedAt, access = 'free' } = seed;
  const { id, nameZh, color, isSerial } = mapRoleToPlaylist(playlistId);
  const itemId = playlistId * 100 + number;
  const bilibiliId = `BV1qs${String(itemId).padStart(7, '0')}`;
  const youtube: ArchiveWatchSource = {
    provider: 'youtube',
    videoId: youtubeVideoId,
    watchUrl: `https://${YOUTUBE_SHORT_HOST}/${youtubeVideoId}`,
  };
  const bilibili: ArchiveWatchSource = {
    provider: 'bilibili',
    videoId: bilibiliId,
    watchUrl: `https://${BILIBILI_WEB_HOST}/video/${bilibiliId}`,
  };
  const hasFile = access === 'free' && !seed.isElsewhere;
  return {
    youtubeVideoId,
    clip,
    content: seed.content === undefined ? mediaFile(`${clip}.mp4`) : seed.content,
    captionLanguages: CLIP_CAPTIONS[clip].length
      ? NATIVE_PLAYBACK_CAPTION_LANGUAGES.slice(0, [2, 1, 2, 0][number % 4])
      : [],
    item: {
      id: itemId,
      title,
      access,
      youtubeVideoId,
      watchSources: [youtube, bilibili].filter((_, index) => number % 3 !== index + 1),
      defaultProvider: number % 2 ? null : 'youtube',
      links: {
        video: hasFile ? videoFileUrl(youtubeVideoId) : null,
        script: access === 'free' && TRANSCRIPTS.has(youtubeVideoId) ? scriptUrl(youtubeVideoId) : null,
        blog: null,
        wechat: null,
      },
      playlist: { id, nameZh, color, isSerial },
      episodeNumber: isSerial ? number : 0,
      publishedAt,
    },
  };
}

/** The app accepts the video file from no other URL. */
export const videoFileUrl = (youtubeVideoId: string) =>
  `https://${PUBLIC_FILES_HOST}/tasks/${youtubeVideoId}/video.mp4`;

/** Each one is a special case for the player. */
const ODD_VIDEOS: (Pick<VideoSeed, 'title' | 'clip'> & Partial<VideoSeed>)[] = [
  {
    title: '放错盒子的录像带',
    clip: 'candle',
    content: textContent('<p>这里没有录像。</p>', 'text/html; charset=utf-8'),
  },
  { title: '还没有洗出来的胶片', clip: 'lake', content: null },
  { title: '受了潮的磁带', clip: 'rain', content: mediaFile('broken.mp4') },
  { title: '只在别处放映的一场', clip: 'lanterns', isElsewhere: true },
  { title: '五秒钟的黎明', clip: 'dawn' },
];

/** All published videos, newest first. */
function createVideos(): SampleVideo[] {
  const series = SAMPLE_SERIES.flatMap((each) =>
    episodesOf(each).map((episode) => createVideo({ ...episode, playlistId: each.id })),
  );
  const transcribed = TRANSCRIBED_VIDEOS.map((video, index) =>
    createVideo({ ...video, playlistId: 3, number: 11 + index }),
  );
  const others = ODD_VIDEOS.map((video, index) =>
    createVideo({
      playlistId: 0,
      number: index + 1,
      youtubeVideoId: `qita-${String(index + 1).padStart(6, '0')}`,
      publishedAt: new Date(Date.parse('2026-05-11T08:00:00Z') + index * 9 * DAY_MS).toISOString(),
      ...video,
    }),
  );
  return [...series, ...transcribed, ...others].sort(
    (a, b) => Date.parse(b.item.publishedAt) - Date.parse(a.item.publishedAt),
  );
}

/**
 * Posters that are missing, in the larger size or in both, and one that loads for 30 seconds. It must end some time: a
 * browser has only six connections, and uses this one even after its page was closed.
 */
const ODD_POSTERS: Record<string, Partial<Record<'hq' | 'mq', Content | null>>> = {
  'qita-000001': { hq: null },
  'qita-000002': { hq: null, mq: null },
  'qita-000003': { hq: () => setTimeout(30_000, new Blob(), { ref: false }) },
};

export function publishVideos(staticFiles: StaticFiles, videos = createVideos()): SampleVideo[] {
  for (const { item, youtubeVideoId, clip, content } of videos) {
    if (item.links.video && content) staticFiles.put(item.links.video, content);
    const defaultPoster = mediaFile(`${clip}.jpg`);
    for (const size of ['hq', 'mq'] as const) {
      const { [size]: poster = defaultPoster } = ODD_POSTERS[youtubeVideoId] ?? {};
      if (poster)
        staticFiles.put(`https://${YOUTUBE_IMAGE_HOST}/vi/${youtubeVideoId}/${size}default.jpg`, poster);
    }
  }
  return videos;
}
