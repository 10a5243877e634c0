import { showToast } from '@/ui/toastStore';
import { showWebPage } from './showWebPage';

/** Shows a page of our web site over the app. */
export function openWebPage(url: string, title: string): void {
  showWebPage(url).catch(() => showToast(`${title}打开失败，请重试`));
}
