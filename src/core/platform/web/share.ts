import { readFile } from '../files';
import type { PlatformAdapters } from '../types';

/** Downloaded files carry a random prefix on disk that nobody needs to see. */
const shownName = (uri: string): string =>
  decodeURIComponent(uri.slice(uri.lastIndexOf('/') + 1)).replace(
    /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}-/,
    '',
  );

function download(file: File) {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  // The browser reads on after the click.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}

/** The browser's share sheet where it takes files, else a download. */
export const webShareAdapter: PlatformAdapters['share'] = {
  fileShare: {
    isAvailableAsync: async () => true,
    async shareAsync(fileUri, { mimeType, dialogTitle }) {
      const file = new File([await readFile(fileUri)], shownName(fileUri), { type: mimeType });
      if (!navigator.canShare?.({ files: [file] })) return download(file);
      try {
        await navigator.share({ files: [file], title: dialogTitle });
      } catch (error) {
        // Closing the sheet is an answer too.
        if (!(error instanceof DOMException && error.name === 'AbortError')) throw error;
      }
    },
  },
};
