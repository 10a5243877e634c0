import AsyncStorage from '@react-native-async-storage/async-storage';
import type { EngagementSurface } from '@/core/contract/pageRef';
import { isRecord } from '@/core/isRecord';
import { DEVICE_KEYS, type DeviceKey } from '@/core/storage/keys';
import { readJson } from '@/core/storage/readJson';
import type { PageNumber, ReaderProgressRecord, ReadingPosition } from './readingPosition';

/** A page that was visible for a shorter time is not saved, so that turning many pages quickly causes few writes. */
export const READER_PROGRESS_SAVE_DELAY_MS = 180;
export const READER_PROGRESS_ONLY_LOCAL_LABEL = '进度仅本机';

const MIN_RESUME_RATIO = 0.01;
const MAX_RESUME_RATIO = 0.98;

const readRatio = (value: unknown): number => {
  const ratio = Number(value);
  return Number.isFinite(ratio) ? Math.round(Math.min(1, Math.max(0, ratio)) * 10_000) / 10_000 : 0;
};

export const isReadToEnd = (ratio: number): boolean => ratio > MAX_RESUME_RATIO;

/** At the very start and at the end of a text, there is nothing to return to. */
export const shouldOfferResume = (ratio: number): boolean => ratio >= MIN_RESUME_RATIO && !isReadToEnd(ratio);

/** Rounded down, so that only the end is 100 %. */
export const formatProgressPercent = (ratio: number): string =>
  `${Math.floor(Math.round(readRatio(ratio) * 10_000) / 100)}%`;

/** Such as "3 / 120 · 2%". The pages of a long text are counted while it is already visible. */
export const formatReadingPlace = (pageNumber: PageNumber | null, ratio: number): string =>
  `${pageNumber ? `${pageNumber.page} / ${pageNumber.count}` : '…'} · ${formatProgressPercent(ratio)}`;

const keyOf = (
  userId: string | null,
  surface: EngagementSurface,
  docId: string,
  chapter: number | null,
): DeviceKey => {
  const part = chapter === null ? 'document' : `chapter-${chapter}`;
  return `${DEVICE_KEYS.readingProgress}:${userId ?? 'anonymous'}:${surface}:${docId}:${part}`;
};

function parseProgress(stored: unknown): ReaderProgressRecord | null {
  if (!isRecord(stored)) return null;
  const { ratio, place, words, chapter, updatedAt } = stored;
  return {
    ratio: readRatio(ratio),
    ...(Number.isInteger(place) && Number(place) >= 0 && { place: Number(place) }),
    ...(typeof words === 'string' && { words }),
    chapter: typeof chapter === 'number' ? chapter : null,
    updatedAt: typeof updatedAt === 'string' ? updatedAt : '',
  };
}

/** How far the user has read a text or a chapter; null when nothing valid is stored. */
export async function readProgress(
  userId: string | null,
  surface: EngagementSurface,
  docId: string,
  chapter: number | null = null,
): Promise<ReaderProgressRecord | null> {
  // The user may just have turned the last page of a chapter: wait until that is written.
  await lastWrite;
  try {
    return parseProgress(await readJson(keyOf(userId, surface, docId, chapter)));
  } catch {
    return null;
  }
}

/** The chapter of a book that the user read last, with the position in it. */
export async function readLastPosition(userId: string | null, surface: EngagementSurface, docId: string) {
  const last = await readProgress(userId, surface, docId);
  return last?.chapter === null ? null : last;
}

/** Whether a position is further ahead in the text than the stored one. */
export function isFurtherAhead(
  { ratio, chapter }: ReadingPosition & { chapter: number | null },
  last: ReaderProgressRecord,
): boolean {
  return chapter === last.chapter ? ratio > last.ratio : (chapter ?? 0) > (last.chapter ?? 0);
}

const MAX_RECORDS = 500;
/** Old records are deleted only when there are more than this, so that it happens rarely. */
const CLEANUP_THRESHOLD = 600;

async function deleteOldestRecords(): Promise<void> {
  const keys = (await AsyncStorage.getAllKeys()).filter((key) => key.startsWith(DEVICE_KEYS.readingProgress));
  if (keys.length <= CLEANUP_THRESHOLD) return;
  const rows = await AsyncStorage.multiGet(keys);
  const timeOf = (text: string | null) => /"updatedAt":"([^"]*)"/.exec(text ?? '')?.[1] ?? '';
  const oldestFirst = rows
    .map(([key, text]) => ({ key, updatedAt: timeOf(text) }))
    .sort((a, b) => (a.updatedAt < b.updatedAt ? -1 : 1));
  await AsyncStorage.multiRemove(oldestFirst.slice(0, -MAX_RECORDS).map(({ key }) => key));
}

/** The texts whose progress was saved since the app started. */
const savedKeys = new Set<string>();

let lastWrite = Promise.resolve();

/**
 * The progress in a chapter is also stored as that of its book. A failed write is ignored, because only the position is
 * lost.
 */
export function writeProgress(
  userId: string | null,
  surface: EngagementSurface,
  docId: string,
  { ratio, place, words, chapter }: ReadingPosition & { chapter: number | null },
): Promise<void> {
  const record: ReaderProgressRecord = {
    ratio: readRatio(ratio),
    place,
    words,
    chapter,
    updatedAt: new Date().toISOString(),
  };
  const text = JSON.stringify(record);
  lastWrite = lastWrite
    .then(async () => {
      const key = keyOf(userId, surface, docId, chapter);
      if (!savedKeys.has(key)) await deleteOldestRecords();
      savedKeys.add(key);
      await AsyncStorage.setItem(key, text);
      if (chapter !== null) await AsyncStorage.setItem(keyOf(userId, surface, docId, null), text);
    })
    .catch(() => {});
  return lastWrite;
}
