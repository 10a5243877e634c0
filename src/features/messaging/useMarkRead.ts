import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { backoffDelay } from '@/core/backoffDelay';

const LONGEST_PAUSE_MS = 60_000;

/**
 * Tells the server once for each `news` that somebody has seen it, and goes on trying while that fails. What is given to
 * the function that comes back counts as told.
 */
export function useMarkRead<News>(news: News | undefined, mark: (news: News) => Promise<unknown>) {
  const marked = useRef<News | undefined>(undefined);
  const [failures, setFailures] = useState(0);
  const tell = useEffectEvent(mark);

  useEffect(() => {
    if (news === undefined || news === marked.current) return;
    let isCurrent = true;
    const attempt = () => {
      marked.current = news;
      tell(news).then(
        () => isCurrent && setFailures(0),
        () => {
          if (marked.current === news) marked.current = undefined;
          if (isCurrent) setFailures((count) => count + 1);
        },
      );
    };
    const pause = setTimeout(attempt, failures && backoffDelay(failures, LONGEST_PAUSE_MS));
    return () => {
      isCurrent = false;
      clearTimeout(pause);
    };
  }, [failures, news]);

  return (told: News | undefined) => {
    marked.current = told;
  };
}
