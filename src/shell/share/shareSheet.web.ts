import { showToast } from '@/ui/toastStore';
import type { OpenShareSheet } from './publicPageShare';

/** Copies the text when the browser has no share sheet. */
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
