import type { EngagementSurface } from '@/core/contract/pageRef';
import { useCurrentUserId } from '@/core/services';
import { clearChapterResume, requestChapterResume } from '../engine/progress/chapterResume';
import type { ReadingPosition } from '../engine/progress/readingPosition';
import type { ReaderChapter } from './chapter';

interface ChaptersOptions {
  surface: EngagementSurface;
  docId: string;
  chapters: readonly ReaderChapter[];
  currentChapter: number | null;
  onSelectChapter?: (chapter: number) => void;
}

/** The visible chapter of a book, and those next to it. */
export function useChapters({ surface, docId, chapters, currentChapter, onSelectChapter }: ChaptersOptions) {
  const userId = useCurrentUserId() ?? null;
  const index = chapters.findIndex(({ n }) => n === currentChapter);
  return {
    all: chapters,
    current: chapters[index],
    index,
    canOpen: onSelectChapter !== undefined,
    /** Null when there is none, or when the reader has to stay in this text. */
    previous: (index > 0 && onSelectChapter && chapters[index - 1]) || null,
    next: (index >= 0 && onSelectChapter && chapters[index + 1]) || null,
    /** Opens a chapter at a position, or else at its start. */
    open(chapter: number, position?: ReadingPosition) {
      if (position) requestChapterResume({ ...position, userId, surface, docId, chapter });
      else clearChapterResume();
      onSelectChapter?.(chapter);
    },
  };
}

export type Chapters = ReturnType<typeof useChapters>;
