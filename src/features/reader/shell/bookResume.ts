import type { ReaderProgressRecord, ReadingPosition } from '../engine/progress/readingPosition';
import { formatProgressPercent, isReadToEnd, shouldOfferResume } from '../engine/progress/readingProgress';
import type { ReaderChapter } from './chapter';

/** An offer to continue reading in another chapter. */
export interface BookResumeOffer extends ReadingPosition {
  chapter: number;
  label: string;
  continueLabel: '返回上次位置' | '读下一章';
}

/** Offers to return to the chapter that was read last. If that was read to its end, offers the chapter after it. */
export function readerBookResumeOffer(
  chapters: readonly ReaderChapter[],
  lastPosition: ReaderProgressRecord | null,
  currentChapter: number | null,
): BookResumeOffer | null {
  const last = chapters.findIndex(({ n }) => n === lastPosition?.chapter);
  const chapter = chapters[last];
  if (!lastPosition || !chapter) return null;
  const { ratio, place, words } = lastPosition;
  if (chapter.n !== currentChapter && shouldOfferResume(ratio)) {
    const label = `上次读到第 ${chapter.n} 章 ${chapter.heading} · ${formatProgressPercent(ratio)}`;
    return { chapter: chapter.n, ratio, place, words, label, continueLabel: '返回上次位置' };
  }
  const next = chapters[last + 1];
  if (!next || next.n === currentChapter || !isReadToEnd(ratio)) return null;
  return {
    chapter: next.n,
    ratio: 0,
    label: `上次读完第 ${chapter.n} 章，接着读第 ${next.n} 章 ${next.heading}`,
    continueLabel: '读下一章',
  };
}
