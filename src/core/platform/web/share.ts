import type { PlatformAdapters } from '../types';
import { downloadFile, fileAt } from './downloadFile';

/** The browser's share sheet where it takes files, else a download. */
export const webShareAdapter: PlatformAdapters['share'] = {
  fileShare: {
    isAvailableAsync: async () => 'share' in navigator || 'download' in HTMLAnchorElement.prototype,
    async shareAsync(fileUri, { mimeType, dialogTitle }) {
      const file = await fileAt(fileUri, mimeType);
      if (!navigator.canShare?.({ files: [file] })) return downloadFile(file);
      try {
        await navigator.share({ files: [file], title: dialogTitle });
      } catch (error) {
        // Closing the sheet is an answer too.
        if (!(error instanceof DOMException && error.name === 'AbortError')) throw error;
      }
    },
  },
};
