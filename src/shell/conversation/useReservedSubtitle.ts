import { useState } from 'react';
import type { ServerQuery } from '@/ui/state/serverQuery';

/**
 * The subtitle of a conversation that is not loaded yet. Its line is reserved, so that the title does not move when the
 * subtitle appears. After an error there may never be one, and the title is centred.
 */
export function useReservedSubtitle({ error, isPaused }: ServerQuery): '' | undefined {
  const [hasFailed, setHasFailed] = useState(false);
  // Stays true during a retry.
  if (!hasFailed && (error || isPaused)) setHasFailed(true);
  return hasFailed ? undefined : '';
}
