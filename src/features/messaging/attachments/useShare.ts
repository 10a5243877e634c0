import { useEffect, useRef } from 'react';
import type { LocalDownloadArtifact } from '@/core/files/downloadStorage';
import { services } from '@/core/services';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { sheetsClosed } from '@/ui/sheets/openWindows';
import { showToast } from '@/ui/toastStore';

interface FileToShare {
  title: string;
  /** Shown when the file cannot be downloaded or shared. */
  failure: string;
  fetch(signal: AbortSignal): Promise<LocalDownloadArtifact>;
  /** Closes the menu before the system's dialog for sharing opens. */
  close?(): void;
}

/** Downloads a file and opens the system's dialog for sharing, unless the component was unmounted meanwhile. */
export function useShare() {
  const { pending: isSharing, run } = useSingleAction();
  const caller = useRef<AbortController>(null);
  useEffect(() => {
    const controller = new AbortController();
    caller.current = controller;
    return () => controller.abort();
  }, []);

  const share = ({ title, failure, fetch, close }: FileToShare) =>
    run(async () => {
      const { signal } = caller.current ?? new AbortController();
      const file = await fetch(signal).catch(() => null);
      if (file) await sheetsClosed();
      if (signal.aborted) {
        await file?.dispose();
        return;
      }
      close?.();
      const isShared =
        file &&
        (await services()
          .share.shareLocal(file, title)
          .catch(() => null));
      // Released files stay on the device for a while, so the other app can still read it.
      await file?.dispose();
      if (!isShared) showToast(failure);
    });
  return { isSharing, share };
}
