import { type Href, router } from 'expo-router';
import { callServer } from '@/core/callServer';
import type { Note } from '@/core/contract/records/notes';
import { isNotFound, isUnreachable } from '@/core/operations';
import { wordsToFind } from '@/features/reader/engine/progress/positionOfWords';
import { NOT_SENT } from '@/ui/state/describeError';
import { showToast } from '@/ui/toastStore';

/** Not for paths that start with "//" or "/\": they lead to another host. */
const isAppPath = (href: string) => /^\/(?![/\\])/.test(href);

/** Pages of the contents tab scroll to the excerpt. */
function hrefAtExcerpt(href: string, excerpt: string): string {
  if (!href.startsWith('/contents/')) return href;
  return `${href}${href.includes('?') ? '&' : '?'}words=${encodeURIComponent(wordsToFind(excerpt))}`;
}

/**
 * Opens the text that a note is from. Does nothing if the page that asked is no longer active when the response
 * arrives.
 */
export async function openNoteSource({ id, body }: Note, isActive: () => boolean): Promise<void> {
  try {
    const { status, href, linkKind } = await callServer('resolveNoteSource', { params: { id } });
    if (!isActive()) return;
    if (status !== 'available' || !href) showToast('原文当前不可用');
    else if (linkKind === 'internal' && isAppPath(href)) router.push(hrefAtExcerpt(href, body) as Href);
    else showToast('原文在站外，请从分享链接打开');
  } catch (error) {
    if (!isActive()) return;
    showToast(isNotFound(error) ? '原文已不存在' : isUnreachable(error) ? NOT_SENT : '打开原文失败');
  }
}
