import { useEffect, useEffectEvent, useState } from 'react';
import { onRetryWorthwhile } from '@/core/reachability';

const TIME_LIMIT_MS = 8000;

/** A retry function for each displayed cover that has failed to load. */
const missingCovers = new Set<() => void>();
/** Loads all missing covers again, for example when the user returns to the list. */
export const retryCoverImages = () => {
  for (const retry of missingCovers) retry();
};

const FIRST = { index: 0, status: 'loading' as 'loading' | 'ready' | 'failed', attempt: 0 };

/** Loads the first available image, and retries when that may help. */
export function useCover(addresses: readonly string[]) {
  const [cover, setCover] = useState(FIRST);
  const { index, status, attempt } = cover;
  const retry = () => setCover({ ...FIRST, attempt: attempt + 1 });

  const address = addresses[index];
  const retryLatest = useEffectEvent(retry);
  const hasFailed = status === 'failed';
  useEffect(() => {
    if (!hasFailed) return;
    const retryThis = () => retryLatest();
    missingCovers.add(retryThis);
    return () => {
      missingCovers.delete(retryThis);
    };
  }, [hasFailed]);
  useEffect(() => {
    if (status === 'failed') return onRetryWorthwhile(attempt + 1, () => retryLatest());
    if (status === 'ready' || !address) return;
    const timeLimit = TIME_LIMIT_MS * (attempt + 1);
    const timer = setTimeout(() => setCover((late) => ({ ...late, status: 'failed' })), timeLimit);
    return () => clearTimeout(timer);
  }, [address, status, attempt]);

  return {
    status: address ? status : 'none',
    address,
    attempt,
    retry,
    onReady: () => setCover({ ...cover, status: 'ready' }),
    onError: () =>
      setCover(
        index + 1 < addresses.length ? { ...cover, index: index + 1 } : { ...cover, status: 'failed' },
      ),
  };
}
