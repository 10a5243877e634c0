import { sharePublicPage } from '@/shell/share';
import { showToast } from '@/ui/toastStore';

/** Shares the public page of a text, or shows `withoutUrl` when there is none. */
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
