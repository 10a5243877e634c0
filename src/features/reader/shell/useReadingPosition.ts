import { useEffect, useState } from 'react';
import type { EngagementSurface } from '@/core/contract/pageRef';
import { useCurrentUserId } from '@/core/services';
import { showToast } from '@/ui/toastStore';
import type { ReaderBlock } from '../engine/block';
import { takeChapterResume } from '../engine/progress/chapterResume';
import { positionOfWords } from '../engine/progress/positionOfWords';
import type { ReaderSettings } from '../engine/settings';
import type { Chapters } from './useChapters';
import { usePagedText } from './usePagedText';
import { useReadingProgress } from './useReadingProgress';

interface ReadingPositionOptions {
  surface: EngagementSurface;
  docId: string;
  chapter: number | null;
  chapters: Chapters;
  blocks: ReaderBlock[];
  settings: ReaderSettings;
  isPinching: boolean;
  opensAtWords: string;
  /** Whether the position is stored when a page is turned. */
  isStored: boolean;
}

/** The pages of a text, turning them, and the stored position in the text. */
export function useReadingPosition({
  surface,
  docId,
  chapter,
  chapters,
  blocks,
  settings,
  isPinching,
  opensAtWords,
  isStored,
}: ReadingPositionOptions) {
  const { startPosition, opensAtQuotation } = useStartPosition(surface, docId, chapter, blocks, opensAtWords);
  const pages = usePagedText(blocks, settings, startPosition, isPinching);
  const progress = useReadingProgress({
    surface,
    docId,
    chapter,
    hasStartPosition: startPosition !== null,
    opensAtQuotation,
    isEnabled: isStored && (!(pages.isFirst && pages.isLast) || chapters.all.length > 1),
  });
  return {
    pages,
    progress,
    /** Turns a page. At the end of a chapter, the next chapter opens, and at its start the previous one. */
    turn(step: 1 | -1) {
      if (step === 1 && pages.isLast && chapters.next) {
        // In a chapter with a single page, no turned page has saved the progress yet.
        progress.save({ ...pages.position, ratio: 1 });
        chapters.open(chapters.next.n);
      } else if (step === -1 && pages.isFirst && chapters.previous) {
        chapters.open(chapters.previous.n, { ratio: 1 });
      } else {
        const position = pages.turn(step);
        if (!position) return;
        progress.dismissLastPosition();
        progress.save(position);
      }
    },
  };
}

/** The position at which the text opens, when a page of another chapter was turned or a quotation was looked up. */
function useStartPosition(
  surface: EngagementSurface,
  docId: string,
  chapter: number | null,
  blocks: readonly ReaderBlock[],
  words: string,
) {
  const userId = useCurrentUserId() ?? null;
  const [{ isNotFound, ...start }] = useState(() => {
    const resumed = takeChapterResume(userId, surface, docId, chapter);
    const found = resumed ? null : positionOfWords(blocks, words);
    return {
      startPosition: resumed ?? found,
      opensAtQuotation: found !== null,
      isNotFound: words !== '' && !resumed && !found,
    };
  });
  useEffect(() => {
    if (isNotFound) showToast('没有找到这句话，原文可能已更新');
  }, [isNotFound]);
  return start;
}
