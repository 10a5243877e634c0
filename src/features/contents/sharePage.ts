import { sharePublicPage } from '@/shell/share';
import { showToast } from '@/ui/toastStore';

/** Shares the public page of a text, or says why there is nothing to share. */
export async function sharePage(title: string, url: string | null, withoutUrl: string): Promise<void> {
  if (!url) {
    showToast(withoutUrl);
    return;
  }
  try {
    await sharePublicPage({ title, url });
  } catch {
    showToast('分享未完成');
  }
}
