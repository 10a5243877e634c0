import AsyncStorage from '@react-native-async-storage/async-storage';
import type { EngagementSurface } from '@/core/contract/pageRef';
import { isRecord } from '@/core/isRecord';
import { DEVICE_KEYS, type DeviceKey } from '@/core/storage/keys';
import { readJson } from '@/core/storage/readJson';
import type { ReaderProgressRecord, ReadingPosition } from './readingPosition';

/** How long a page has to be in view before it counts as reached. */
export const READER_PROGRESS_SAVE_DELAY_MS = 180;
export const READER_PROGRESS_ONLY_LOCAL_LABEL = '进度仅本机';

const MIN_RESUME_RATIO = 0.01;
const MAX_RESUME_RATIO = 0.98;

const readRatio = (value: unknown): number => {
  const ratio = Number(value);
  return Number.isFinite(ratio) ? Math.round(Math.min(1, Math.max(0, ratio)) * 10_000) / 10_000 : 0;
};

/** Whoever has hardly begun, or is at the end, needs no way back to where they were. */
export const shouldOfferResume = (ratio: number): boolean =>
  ratio >= MIN_RESUME_RATIO && ratio <= MAX_RESUME_RATIO;

/** Rounded down, so that only the end is 100 %. */
export const formatProgressPercent = (ratio: number): string =>
  `${Math.floor(Math.round(readRatio(ratio) * 10_000) / 100)}%`;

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

/** How far somebody has read a text, or one chapter of it. What cannot be read counts as never written. */
export async function readProgress(
  userId: string | null,
  surface: EngagementSurface,
  docId: string,
  chapter: number | null = null,
): Promise<ReaderProgressRecord | null> {
  // The last page of a chapter may just have been turned.
  await lastWrite;
  try {
    return parseProgress(await readJson(keyOf(userId, surface, docId, chapter)));
  } catch {
    return null;
  }
}

/** Where somebody was in a book when they last read in it. */
export async function readLastPosition(userId: string | null, surface: EngagementSurface, docId: string) {
  const last = await readProgress(userId, surface, docId);
  return last?.chapter === null ? null : last;
}

/** Whoever looks something up in a text they have read further loses no place: theirs moves on, never back. */
export function isFurtherAhead(
  { ratio, chapter }: ReadingPosition & { chapter: number | null },
  last: ReaderProgressRecord,
): boolean {
  return chapter === last.chapter ? ratio > last.ratio : (chapter ?? 0) > (last.chapter ?? 0);
}

const MOST_REMEMBERED = 500;
/** Tidied up once so many are too many, so that a reader's every page does not do it. */
const TOO_MANY = 600;

/** Forgets the places that were left longest ago. */
async function forgetOldest(): Promise<void> {
  const keys = (await AsyncStorage.getAllKeys()).filter((key) => key.startsWith(DEVICE_KEYS.readingProgress));
  if (keys.length <= TOO_MANY) return;
  const rows = await AsyncStorage.multiGet(keys);
  const timeOf = (text: string | null) => /"updatedAt":"([^"]*)"/.exec(text ?? '')?.[1] ?? '';
  const oldestFirst = rows
    .map(([key, text]) => ({ key, updatedAt: timeOf(text) }))
    .sort((a, b) => (a.updatedAt < b.updatedAt ? -1 : 1));
  await AsyncStorage.multiRemove(oldestFirst.slice(0, -MOST_REMEMBERED).map(({ key }) => key));
}

/** The texts in which something has been read since the app was started. */
const opened = new Set<string>();

let lastWrite = Promise.resolve();

/** A chapter's progress is also that of its book. A device that refuses it costs no more than the place. */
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
      if (!opened.has(key)) await forgetOldest();
      opened.add(key);
      await AsyncStorage.setItem(key, text);
      if (chapter !== null) await AsyncStorage.setItem(keyOf(userId, surface, docId, null), text);
    })
    .catch(() => {});
  return lastWrite;
}
