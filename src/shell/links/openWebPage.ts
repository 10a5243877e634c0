import { openBrowserAsync } from 'expo-web-browser';
import { showToast } from '@/ui/toastStore';

/** Shows a page of our web site over the app. */
export function openWebPage(url: string, title: string): void {
  openBrowserAsync(url).catch(() => showToast(`${title}打开失败，请重试`));
}
