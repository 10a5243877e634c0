import { onlineManager } from '@tanstack/react-query';
import { useEffect, useState } from 'react';

/** For a picture that may fail to load: it is left out, and tried again when the network returns. */
export function usePictureRetry(uri: string | null) {
  const [failure, setFailure] = useState({ uri: null as string | null, attempt: 0 });
  const isBroken = uri !== null && failure.uri === uri;
  useEffect(() => {
    if (!isBroken) return;
    return onlineManager.subscribe(
      (isOnline) => isOnline && setFailure(({ attempt }) => ({ uri: null, attempt: attempt + 1 })),
    );
  }, [isBroken]);
  return {
    isBroken,
    /** The picture's key: each attempt loads it anew. */
    attempt: failure.attempt,
    onError: () => setFailure(({ attempt }) => ({ uri, attempt })),
  };
}
