import type { PlatformAdapters } from '../types';
import { downloadFile, fileAt } from './downloadFile';

/** Opens the browser's share sheet. If that is not possible, the file is downloaded. */
export const webShareAdapter: PlatformAdapters['share'] = {
  fileShare: {
    isAvailableAsync: async () => 'share' in navigator || 'download' in HTMLAnchorElement.prototype,
    async shareAsync(fileUri, { mimeType, dialogTitle }) {
      const file = await fileAt(fileUri, mimeType);
      if (!navigator.canShare?.({ files: [file] })) return downloadFile(file);
      try {
        await navigator.share({ files: [file], title: dialogTitle });
      } catch (error) {
        const reason = error instanceof DOMException ? error.name : null;
        // The sheet opens only within some seconds after a press, and the file may have taken longer to arrive.
        if (reason === 'NotAllowedError') return downloadFile(file);
        // Closing the sheet is not an error.
        if (reason !== 'AbortError') throw error;
      }
    },
  },
};
