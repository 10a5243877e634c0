import { type Href, router } from 'expo-router';
import { callServer } from '@/core/callServer';
import { isApiError } from '@/core/operations';
import { showToast } from '@/ui/toastStore';

/** An address on another host may look like a path of the app. */
const isAppPath = (href: string) => /^\/(?![/\\])/.test(href);

/** Goes to where a note is from, if the page that asked for it `isInFront` when the server has answered. */
export async function openNoteSource(id: string, isInFront: () => boolean): Promise<void> {
  try {
    const { status, href, linkKind } = await callServer('resolveNoteSource', { params: { id } });
    if (!isInFront()) return;
    if (status !== 'available' || !href) showToast('原文当前不可用');
    else if (linkKind === 'internal' && isAppPath(href)) router.push(href as Href);
    else showToast('原文在站外，请从分享链接打开');
  } catch (error) {
    if (isInFront()) showToast(isApiError(error) && error.status === 404 ? '原文已不存在' : '打开原文失败');
  }
}
