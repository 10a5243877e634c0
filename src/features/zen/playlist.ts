/*
 * Turns a playlist manifest into what the meditation screens show and what the audio engine plays.
 * Rows, summary and queue all pass through playableTracks, so they agree on which tracks exist and
 * in which order; only the queue keeps skipped ones. The remaining functions format durations and
 * episode numbers, keep track of the IDs already seen, and tell when a manifest is out of date.
 * Everything here is computed from the arguments, without shared state.
 */
import type { ZenManifestTrack, ZenPlaylistManifest, ZenPlaylistStatus } from '@/core/contract/records/zen';
import type { ZenTrack } from '@/core/media/types';

export interface ZenTrackRow {
  id: string;
  /** The episode as in links, such as "ep007"; empty when it has no number. */
  episodeLabel: string;
  episodeDisplayLabel: string;
  title: string;
  titleLines: string[];
  durationSec: number;
  durationLabel: string;
  coverUrl: string | null;
  youtubeVideoId: string | null;
  youtubeUrl: string | null;
  youtubeWatchUrl: string | null;
  isNew: boolean;
  /** Whether this is the current track of the audio engine, playing or paused. */
  isPlaying: boolean;
}

type Manifest = ZenPlaylistManifest | undefined;

const secondsOf = ({ durationSec = 0 }: ZenManifestTrack) => durationSec;
const linesOf = ({ titleLines = [] }: ZenManifestTrack) => titleLines.filter((line) => line !== '');
/**
 * Only a missing title falls back to the joined lines and then to the placeholder; an empty title
 * is kept as it is.
 */
const titleOf = (track: ZenManifestTrack) => track.title ?? (linesOf(track).join('') || '未命名曲目');

/**
 * The list and its summary leave out skipped tracks. The queue includes them, because the player checks before each
 * track whether it is still skipped.
 */
export function playableTracks(manifest: Manifest, skippedTrackIds: readonly string[]): ZenManifestTrack[] {
  const skipped = new Set(skippedTrackIds);
  // A track without an audio URL is dropped even when nothing is skipped. Manifest order is kept,
  // and a missing manifest gives an empty list.
  return (manifest?.tracks ?? []).filter(({ id, audioUrl }) => audioUrl !== '' && !skipped.has(id));
}

export function toZenTrack(track: ZenManifestTrack, brandName: string): ZenTrack {
  return {
    id: track.id,
    title: titleOf(track),
    subtitle: brandName || null,
    uri: track.audioUrl,
    artworkUrl: track.coverUrl ?? null,
    durationSec: track.durationSec ?? null,
  };
}

/**
 * Because skipped tracks stay in, an index into the rows is not an index into this queue. Look a
 * track up by its ID instead.
 */
export function buildQueue(manifest: Manifest): ZenTrack[] {
  const brandName = manifest?.brand?.nameZh ?? '';
  return playableTracks(manifest, []).map((track) => toZenTrack(track, brandName));
}

interface RowSources {
  manifest: Manifest;
  skippedTrackIds: readonly string[];
  newTrackIds: readonly string[];
  currentTrackId: string | null;
}

export function buildRows({
  manifest,
  skippedTrackIds,
  newTrackIds,
  currentTrackId,
}: RowSources): ZenTrackRow[] {
  // The title and its lines are worked out separately: a track with only a title shows it as its
  // single line, and one with only lines gets them joined as its title.
  return playableTracks(manifest, skippedTrackIds).map((track) => {
    const title = titleOf(track);
    const lines = linesOf(track);
    const durationSec = secondsOf(track);
    return {
      id: track.id,
      episodeLabel: episodeLabel(track),
      episodeDisplayLabel: episodeDisplayLabel(track),
      title,
      titleLines: lines.length > 0 ? lines : [title],
      durationSec,
      durationLabel: formatDuration(durationSec),
      coverUrl: track.coverUrl ?? null,
      youtubeVideoId: track.youtubeVideoId ?? null,
      youtubeUrl: track.youtubeUrl ?? null,
      youtubeWatchUrl: track.youtubeWatchUrl ?? null,
      isNew: newTrackIds.includes(track.id),
      isPlaying: track.id === currentTrackId,
    };
  });
}

/**
 * Tracks without a duration count towards the number of tracks but add nothing to the total time.
 */
export function summarize(manifest: Manifest, skippedTrackIds: readonly string[]) {
  const tracks = playableTracks(manifest, skippedTrackIds);
  const totalLabel = formatTotalDuration(tracks.reduce((total, track) => total + secondsOf(track), 0));
  return { count: tracks.length, totalLabel, summaryLabel: `${tracks.length} 首 · ${totalLabel}` };
}

/**
 * NaN, infinite and negative input becomes 0 and fractions are cut off, so the formatters below
 * can rely on a whole number from 0 up.
 */
const wholeSeconds = (seconds: number) => (Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0);

/** Such as "3:07". An hour and more is also shown in minutes. */
export function formatDuration(seconds: number): string {
  // 3700 s gives 61 whole minutes and 40 s, so "61:40"; the padding turns 187 s into "3:07" and
  // not "3:7".
  const whole = wholeSeconds(seconds);
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

/** Such as "1 小时 5 分", rounded to the nearest minute. */
export function formatTotalDuration(seconds: number): string {
  // Rounding to minutes comes before the split into hours, so the minutes part stays below 60.
  const total = Math.round(wholeSeconds(seconds) / 60);
  const hours = Math.floor(total / 60);
  const minutes = total % 60;
  if (hours === 0) return `${minutes} 分`;
  return minutes === 0 ? `${hours} 小时` : `${hours} 小时 ${minutes} 分`;
}

/**
 * Only whole numbers from 1 to 9999 count as an episode. Anything else, such as 0, 1.5 or a
 * missing value, gives an empty string, which both labels below test for.
 */
function episodeOf({ episode }: Pick<ZenManifestTrack, 'episode'>): string {
  return Number.isSafeInteger(episode) && Number(episode) >= 1 && Number(episode) <= 9999
    ? String(episode)
    : '';
}

export function episodeLabel(track: Pick<ZenManifestTrack, 'episode'>): string {
  const episode = episodeOf(track);
  // The empty string is passed on, so that no bare "ep" appears. 7 becomes "ep007", and 1234 stays
  // "ep1234".
  return episode && `ep${episode.padStart(3, '0')}`;
}

export const episodeDisplayLabel = (track: Pick<ZenManifestTrack, 'episode'>): string =>
  episodeOf(track) || '—';

/** The tracks that this device has not shown before. In its first list, no track is new. */
export function computeNewIds(seen: readonly string[] | null, ids: readonly string[]): string[] {
  // Null means that no list was ever stored; an empty array is a stored list, and makes every ID
  // new.
  return seen === null ? [] : ids.filter((id) => !seen.includes(id));
}

/**
 * The set drops duplicates and keeps the first place of each ID, so IDs seen earlier stay in
 * front.
 */
export const mergeSeenIds = (seen: readonly string[] | null, ids: readonly string[]): string[] => [
  ...new Set([...(seen ?? []), ...ids]),
];

/**
 * Without a manifest or a status there is nothing to compare, so no refresh is asked for.
 */
export function needsPlaylistRefresh(manifest: Manifest, status: ZenPlaylistStatus | undefined): boolean {
  if (!manifest || !status) return false;
  if (status.trackCount !== undefined && status.trackCount !== manifest.trackCount) return true;
  // The first track of the manifest is compared as the latest one. An empty or missing
  // latestTrackId says nothing and does not cause a refresh.
  return Boolean(status.latestTrackId) && status.latestTrackId !== manifest.tracks[0]?.id;
}

/**
 * Gives -1 when the ID is null or not in the queue, so callers have to check before using it as an
 * index.
 */
export const findQueueIndex = (queue: readonly ZenTrack[], id: string | null): number =>
  queue.findIndex((track) => track.id === id);
