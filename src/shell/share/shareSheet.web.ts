import { showToast } from '@/ui/toastStore';
import type { OpenShareSheet } from './publicPageShare';

/** The browser's share sheet; where it has none, the text is on the clipboard instead. */
export const openShareSheet: OpenShareSheet = async ({ title, message }) => {
  if (!navigator.share) {
    await navigator.clipboard.writeText(message);
    showToast('分享内容已复制');
    return 'shared';
  }
  try {
    await navigator.share({ title, text: message });
    return 'shared';
  } catch (error) {
    if (error instanceof DOMException && error.name === 'AbortError') return 'dismissed';
    throw error;
  }
};
