import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { screenRoute } from '@/core/navigation';
import { useDeletionPending } from '@/core/session/gatewayStore';
import { showToast } from '@/ui/toastStore';
import { pathOf } from './openPages';
import { returnTo } from './returnTo';
import { formatZhDate } from './zhDate';

const PAGE = screenRoute('ACCOUNT_DELETE');
const PATH = `/${pathOf(PAGE).join('/')}`;

const shown = new Set<string>();

/** Announces the deletion of the account once, and once again when it can no longer be cancelled. */
export function DeletionGraceNotice() {
  const deletion = useDeletionPending();
  const isOnPage = usePathname() === PATH;
  useEffect(() => {
    if (!deletion) return;
    const notice = `${deletion.requestId}:${deletion.status}`;
    if (shown.has(notice)) return;
    shown.add(notice);
    if (deletion.status === 'processing') {
      showToast('账号删除处理中，不可撤销，请登出', { durationMs: 3000 });
    } else {
      showToast(`账号将于 ${formatZhDate(deletion.scheduledPurgeAt) ?? '稍后'} 删除`, {
        durationMs: 3000,
        action: isOnPage ? undefined : { label: '查看', onPress: () => returnTo(PAGE) },
      });
    }
  }, [deletion, isOnPage]);
  return null;
}
