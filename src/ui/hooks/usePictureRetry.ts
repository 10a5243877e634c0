import { useEffect, useState } from 'react';
import { onRetryWorthwhile } from '@/core/reach';

/** For a picture that may fail to load: it is left out, and tried again when that may help. */
export function usePictureRetry(uri: string | null) {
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
    /** The picture's key: each attempt loads it anew. */
    attempt: failure.attempt,
    onError: () => setFailure(({ attempt }) => ({ uri, attempt })),
  };
}
