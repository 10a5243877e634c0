import { useEffect, useState } from 'react';
import { onRetryWorthwhile } from '@/core/reachability';

/** For an image that may fail to load: hide it while `isBroken`. It is loaded again when a retry may help. */
export function useImageRetry(uri: string | null) {
  const [failure, setFailure] = useState({ uri: null as string | null, attempt: 0 });
  const isBroken = uri !== null && failure.uri === uri;
  useEffect(() => {
    if (!isBroken) return;
    return onRetryWorthwhile(failure.attempt + 1, () =>
      setFailure(({ attempt }) => ({ uri: null, attempt: attempt + 1 })),
    );
  }, [isBroken, failure.attempt]);
  return {
    isBroken,
    /** Use it in the image's `key`, so that each attempt loads the image again. */
    attempt: failure.attempt,
    onError: () => setFailure(({ attempt }) => ({ uri, attempt })),
  };
}
