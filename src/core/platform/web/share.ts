import type { PlatformAdapters } from '../types';
import { downloadFile, fileAt } from './downloadFile';

/** Opens the browser's share sheet. If it does not accept files, the file is downloaded. */
export const webShareAdapter: PlatformAdapters['share'] = {
  fileShare: {
    isAvailableAsync: async () => 'share' in navigator || 'download' in HTMLAnchorElement.prototype,
    async shareAsync(fileUri, { mimeType, dialogTitle }) {
      const file = await fileAt(fileUri, mimeType);
      if (!navigator.canShare?.({ files: [file] })) return downloadFile(file);
      try {
        await navigator.share({ files: [file], title: dialogTitle });
      } catch (error) {
        // Closing the sheet is not an error.
        if (!(error instanceof DOMException && error.name === 'AbortError')) throw error;
      }
    },
  },
};
