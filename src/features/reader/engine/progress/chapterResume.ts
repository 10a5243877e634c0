import type { EngagementSurface } from '@/core/contract/pageRef';
import type { ReadingPosition } from './readingPosition';

export const READER_CHAPTER_RESUME_TTL_MS = 30_000;

/** The position at which the next chapter of the reader should open. */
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

/**
 * Returns the requested position if it was meant for this chapter and is recent. The request is deleted in any case.
 */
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
