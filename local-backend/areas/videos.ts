/*
 * Lists the videos, serves their captions and opens members-only videos for a limited time.
 * Creating the archive state also publishes the video files and posters. For a members-only video,
 * createNativePlaybackGrant has to come first: it puts the stream at a new URL and notes the
 * expiry for the account and the video. getPremiumVideoCaptions depends on that note, while the
 * captions of free videos need no grant.
 */
import { randomUUID } from 'node:crypto';
import { NATIVE_PLAYBACK_GRANT_TTL_SECONDS } from '@/core/contract/content';
import { PREMIUM_MEDIA_HOST } from '@/core/contract/origins';
import { PLAYLISTS } from '@/core/contract/playlists';
import { defineArea, defineState } from '../area';
import { captionFile } from '../captions';
import { HttpProblem, invalid, notFound } from '../problems';
import { publishVideos, type SampleVideo } from './videoArchive';

/**
 * A larger pageSize is refused, not cut down to this.
 */
const MAX_PAGE_SIZE = 100;

/**
 * The playlists are copied into a new array, so adding or removing one in a state leaves the
 * shared PLAYLISTS as it is.
 */
export const archive = defineState(({ staticFiles }) => ({
  videos: publishVideos(staticFiles),
  playlists: [...PLAYLISTS],
  /** When the right to watch a members-only video expires, by account ID and video ID. */
  grants: new Map<string, number>(),
}));

/** A positive integer of the query. Throws when it is invalid or larger than `max`. */
function readCount(
  query: URLSearchParams,
  name: string,
  fallback: number,
  max = Number.MAX_SAFE_INTEGER,
): number {
  // Only an absent parameter gets the fallback. An empty one stays empty and is refused below.
  const text = query.get(name) ?? String(fallback);
  // Texts such as -1, 1.5 or 1e3 do not fit the pattern and become 0, so the range check refuses
  // them in the same way as a real 0.
  const count = /^\d+$/.test(text) ? Number(text) : 0;
  if (count < 1 || count > max) throw invalid({ [name]: `a whole number from 1 to ${max}` });
  return count;
}

/**
 * Accepts undefined so that a caller can hide a video: a hidden video, an unknown one and a
 * missing language all end in the same problem.
 */
function captionsOf(video: SampleVideo | undefined, language: string): Response {
  if (!video?.captionLanguages.includes(language)) throw notFound('captions');
  return new Response(captionFile(video.clip, language), {
    headers: { 'Content-Type': 'text/vtt; charset=utf-8' },
  });
}

export const videoArea = defineArea({
  state: archive,
  handlers: {
    listPublicVideos({ query, state }) {
      const { videos, playlists } = archive(state);
      const page = readCount(query, 'page', 1);
      const pageSize = readCount(query, 'pageSize', 20, MAX_PAGE_SIZE);
      const playlistId = query.get('playlistId');
      const q = query.get('q')?.trim();
      const items = videos.map(({ item }) => item);
      // An absent playlistId lets all playlists through, but an empty one matches none. A search
      // text must equal a whole item ID or video ID, or be part of the title, with the same upper
      // and lower case.
      const listed = items.filter(
        ({ id, title, youtubeVideoId, playlist }) =>
          (playlistId === null || playlistId === String(playlist.id)) &&
          (!q || q === String(id) || q === youtubeVideoId || title.includes(q)),
      );
      return {
        page,
        pageSize,
        totalPages: Math.ceil(listed.length / pageSize),
        totalItems: listed.length,
        items: listed.slice((page - 1) * pageSize, page * pageSize),
        playlists: playlists.map(({ id, nameZh, nameEn, isSerial, color }) => {
          // Counts in all items, not in the listed ones, so the numbers stay the same while the
          // user filters or searches.
          const itemCount = items.filter(({ playlist }) => playlist.id === id).length;
          return { id, nameZh, nameEn, isSerial, color, itemCount };
        }),
        preferredProvider: 'bilibili',
      };
    },

    getPublicVideoCaptions({ param, state }) {
      const video = archive(state).videos.find((each) => each.youtubeVideoId === param('videoId'));
      return captionsOf(video?.item.access === 'free' ? video : undefined, param('language'));
    },

    createNativePlaybackGrant({ body, account, state, now }) {
      const { videos, grants } = archive(state);
      if (typeof body.videoId !== 'string') throw invalid({ videoId: 'a text' });
      const video = videos.find(({ youtubeVideoId }) => youtubeVideoId === body.videoId);
      // A members-only video whose content is null is refused here too, before a grant is noted
      // for it.
      if (!video?.content || video.item.access !== 'members') throw notFound('members-only video');
      const { youtubeVideoId: videoId, content, captionLanguages } = video;
      const { current, renewLeadSeconds } = NATIVE_PLAYBACK_GRANT_TTL_SECONDS;
      // The contract gives seconds, while now and expiresAt are in milliseconds.
      const expiresAt = now + current * 1000;
      const grantId = randomUUID();
      const url = `https://${PREMIUM_MEDIA_HOST}/streams/${randomUUID()}/video.mp4`;
      state.staticFiles.put(url, content, expiresAt);
      // Uses the same expiry as the stream. A new grant replaces the older entry of this account
      // for this video, and other accounts are not affected.
      grants.set(`${account.id} ${videoId}`, expiresAt);
      return {
        grantId,
        videoId,
        playback: { url },
        captionLanguages,
        expiresAt: new Date(expiresAt).toISOString(),
        renewAfter: new Date(expiresAt - renewLeadSeconds * 1000).toISOString(),
      };
    },

    getPremiumVideoCaptions({ param, account, state, now }) {
      const { videos, grants } = archive(state);
      const videoId = param('videoId');
      // Without an entry, the expiry counts as 0 and is over. A grant is also over at the exact
      // millisecond of its expiry.
      if ((grants.get(`${account.id} ${videoId}`) ?? 0) <= now) {
        throw new HttpProblem(403, 'PLAYBACK_GRANT_REQUIRED', 'the playback grant is over');
      }
      return captionsOf(
        videos.find(({ youtubeVideoId }) => youtubeVideoId === videoId),
        param('language'),
      );
    },
  },
});
