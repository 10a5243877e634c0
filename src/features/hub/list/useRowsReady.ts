import { useEffect, useState } from 'react';

/** How long the lists that have loaded wait for the others. */
const MAX_WAIT_MS = 500;

/**
 * Whether the rows of combined lists can be shown. A list that loads later would move the rows under the user's finger.
 * Once shown, they stay visible.
 */
export function useRowsReady({ isComplete, hasRows }: { isComplete: boolean; hasRows: boolean }): boolean {
  const [isShown, setIsShown] = useState(isComplete);
  if (isComplete && !isShown) setIsShown(true);
  const isWaiting = hasRows && !isShown;
  useEffect(() => {
    if (!isWaiting) return;
    const end = setTimeout(() => setIsShown(true), MAX_WAIT_MS);
    return () => clearTimeout(end);
  }, [isWaiting]);
  return isShown;
}
