import { useEffect, useRef } from 'react';
import type { LocalDownloadArtifact } from '@/core/files/downloadStorage';
import { services } from '@/core/services';
import { useSingleAction } from '@/ui/form';
import { showToast } from '@/ui/toastStore';

interface FileToShare {
  title: string;
  /** Said when it cannot be fetched, or no app takes it. */
  failure: string;
  fetch(signal: AbortSignal): Promise<LocalDownloadArtifact>;
  /** Takes away what was pressed, before the phone asks where to. */
  close?(): void;
}

/** Fetches a file and hands it to the phone's other apps. Nobody who has left meanwhile is asked where to. */
export function useShare() {
  const { pending: isSharing, run } = useSingleAction();
  const caller = useRef<AbortController>(null);
  useEffect(() => {
    const here = new AbortController();
    caller.current = here;
    return () => here.abort();
  }, []);

  const share = ({ title, failure, fetch, close }: FileToShare) =>
    run(async () => {
      const { signal } = caller.current ?? new AbortController();
      const file = await fetch(signal).catch(() => null);
      if (signal.aborted) {
        await file?.dispose();
        return;
      }
      close?.();
      const isTaken =
        file &&
        (await services()
          .share.shareLocal(file, title)
          .catch(() => null));
      if (!isTaken) showToast(failure);
    });
  return { isSharing, share };
}
