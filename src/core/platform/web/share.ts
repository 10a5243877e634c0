import { readFile } from '../files';
import type { PlatformAdapters } from '../types';

const nameOf = (uri: string): string => decodeURIComponent(uri.slice(uri.lastIndexOf('/') + 1));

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
    isAvailableAsync: async () => 'share' in navigator || 'download' in HTMLAnchorElement.prototype,
    async shareAsync(fileUri, { mimeType, dialogTitle }) {
      const file = new File([await readFile(fileUri)], nameOf(fileUri), { type: mimeType });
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
