import { type Href, router } from 'expo-router';
import { callServer } from '@/core/callServer';
import type { Note } from '@/core/contract/records/notes';
import { isGone, isUnreachable } from '@/core/operations';
import { wordsToFind } from '@/features/reader/engine/progress/positionOfWords';
import { NOT_SENT } from '@/ui/state/describeError';
import { showToast } from '@/ui/toastStore';

/** An address on another host may look like a path of the app. */
const isAppPath = (href: string) => /^\/(?![/\\])/.test(href);

/** The texts of the contents tab open where the words stand. */
function addressOfWords(href: string, excerpt: string): string {
  if (!href.startsWith('/contents/')) return href;
  return `${href}${href.includes('?') ? '&' : '?'}words=${encodeURIComponent(wordsToFind(excerpt))}`;
}

/** Goes to where a note is from, if the page that asked for it `isInFront` when the server has answered. */
export async function openNoteSource({ id, body }: Note, isInFront: () => boolean): Promise<void> {
  try {
    const { status, href, linkKind } = await callServer('resolveNoteSource', { params: { id } });
    if (!isInFront()) return;
    if (status !== 'available' || !href) showToast('原文当前不可用');
    else if (linkKind === 'internal' && isAppPath(href)) router.push(addressOfWords(href, body) as Href);
    else showToast('原文在站外，请从分享链接打开');
  } catch (error) {
    if (!isInFront()) return;
    showToast(isGone(error) ? '原文已不存在' : isUnreachable(error) ? NOT_SENT : '打开原文失败');
  }
}
