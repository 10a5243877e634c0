import { showToast } from '@/ui/toastStore';
import { showWebPage } from './showWebPage';

/** Opens a page of the product's website over the app. */
export function openWebPage(url: string, title: string): void {
  showWebPage(url).catch(() => showToast(`${title}打开失败，请重试`));
}
