import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { backoffDelay } from '@/core/backoffDelay';

const MAX_DELAY_MS = 60_000;

/**
 * Calls `mark` once for each new `item` that the user has seen, and retries until that succeeds. Call the returned
 * function with an item that has to stay unmarked.
 */
export function useMarkRead<Item>(item: Item | undefined, mark: (item: Item) => Promise<unknown>) {
  const marked = useRef<Item | undefined>(undefined);
  /** An item that the user wants to stay unread. An earlier attempt may have failed, and wait for its retry. */
  const kept = useRef<Item | undefined>(undefined);
  const [failures, setFailures] = useState(0);
  const callMark = useEffectEvent(mark);

  useEffect(() => {
    if (item === undefined || item === marked.current) return;
    let isCurrent = true;
    const attempt = () => {
      if (item === kept.current) return;
      marked.current = item;
      callMark(item).then(
        () => isCurrent && setFailures(0),
        () => {
          if (marked.current === item) marked.current = undefined;
          if (isCurrent) setFailures((count) => count + 1);
        },
      );
    };
    const timer = setTimeout(attempt, failures && backoffDelay(failures, MAX_DELAY_MS));
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [failures, item]);

  return (keptItem: Item | undefined) => {
    kept.current = keptItem;
  };
}
