import { useEffect, useState } from 'react';
import { InvisibleAnnouncement } from '../InvisibleAnnouncement';

/** The results may change with every letter, so only a pause in typing is followed by an announcement. */
const TYPING_PAUSE_MS = 600;

interface SearchAnnouncementProps {
  /** Empty while nothing is searched for. Each new search is announced. */
  search: string;
  hasResults: boolean;
}

/** Says that a search has found something. That it has found nothing is announced by `EmptyState`. */
export function SearchAnnouncement({ search, hasResults }: SearchAnnouncementProps) {
  const [words, setWords] = useState('');
  useEffect(() => {
    if (!search || !hasResults) return;
    const timer = setTimeout(() => setWords('已找到匹配的结果'), TYPING_PAUSE_MS);
    return () => {
      clearTimeout(timer);
      setWords('');
    };
  }, [search, hasResults]);
  return <InvisibleAnnouncement words={words} onEnd={() => setWords('')} />;
}
