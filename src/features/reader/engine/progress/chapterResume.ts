import type { EngagementSurface } from '@/core/contract/pageRef';
import type { ReadingPosition } from './readingPosition';

export const READER_CHAPTER_RESUME_TTL_MS = 30_000;

/** Where the chapter that the reader is about to open shall open. */
export interface ChapterResumeRequest extends ReadingPosition {
  userId: string | null;
  surface: EngagementSurface;
  docId: string;
  chapter: number;
}

let pending: (ChapterResumeRequest & { requestedAt: number }) | null = null;

export function requestChapterResume(request: ChapterResumeRequest): void {
  pending = { ...request, requestedAt: Date.now() };
}

export function clearChapterResume(): void {
  pending = null;
}

/** The position that was asked for, if it was for this chapter. It can be taken once. */
export function takeChapterResume(
  userId: string | null,
  surface: EngagementSurface,
  docId: string,
  chapter: number | null,
): ReadingPosition | null {
  const request = pending;
  pending = null;
  const isForThis =
    request?.userId === userId &&
    request.surface === surface &&
    request.docId === docId &&
    request.chapter === chapter &&
    Date.now() - request.requestedAt <= READER_CHAPTER_RESUME_TTL_MS;
  return isForThis ? { ratio: request.ratio, place: request.place, words: request.words } : null;
}
