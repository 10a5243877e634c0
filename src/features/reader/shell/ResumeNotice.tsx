import type { ReadingPosition } from '../engine/progress/readingPosition';
import { formatProgressPercent } from '../engine/progress/readingProgress';
import { readerBookResumeOffer } from './bookResume';
import { ReaderNotice } from './ReaderNotice';
import type { Chapters } from './useChapters';
import type { useReadingProgress } from './useReadingProgress';

interface ResumeNoticeProps {
  chapters: Chapters;
  progress: ReturnType<typeof useReadingProgress>;
  onGoTo: (position: ReadingPosition) => void;
}

/** Offers to continue where the user stopped reading: in another chapter of the book, or at a later page of the text. */
export function ResumeNotice({ chapters, progress, onGoTo }: ResumeNoticeProps) {
  const { resume, lastPosition } = progress;
  const offer = chapters.canOpen
    ? readerBookResumeOffer(chapters.all, lastPosition, chapters.current?.n ?? null)
    : null;
  if (offer) {
    return (
      <ReaderNotice
        kind="recoverable"
        label={offer.label}
        continueLabel={offer.continueLabel}
        restartLabel="留在本章"
        onContinue={() => chapters.open(offer.chapter, offer)}
        onRestart={progress.dismissLastPosition}
      />
    );
  }
  if (!resume) return null;
  return (
    <ReaderNotice
      kind="recoverable"
      label={`上次读到 ${formatProgressPercent(resume.ratio)}`}
      onContinue={() => {
        onGoTo(resume);
        progress.save(resume);
        progress.dismissResume();
      }}
      onRestart={() => {
        onGoTo({ ratio: 0, place: 0 });
        progress.dismissResume();
      }}
    />
  );
}
