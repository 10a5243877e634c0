import { useEffect } from 'react';
import { useUserQuery } from '@/core/serverQueries';
import { useDeletionPending } from '@/core/session/gatewayStore';
import { onSignOut } from '@/core/session/signOutSteps';
import { CHANGED_ELSEWHERE_MS } from '@/features/me/changedElsewhere';
import { shellStore } from '@/shell/shellStore';
import { showToast } from '@/ui/toastStore';

onSignOut({
  after(_userId, { isAccountDeleted, isRequested }) {
    if (isAccountDeleted && !isRequested) showToast('账号已删除，本机已退出登录', { durationMs: 8000 });
  },
});

/**
 * Refetches the account whenever the user returns to the app while a deletion is scheduled: it may have been cancelled
 * on another device, and then this device may write again.
 *
 * Also shows a dot on the settings tab while a deletion is scheduled or the email is unverified. The start of the app
 * has fetched the account, so this needs no request of its own.
 */
export function AccountLifecycle() {
  const isBeingDeleted = useDeletionPending() !== null;
  const { data: me } = useUserQuery('getMe', {
    refetchInterval: CHANGED_ELSEWHERE_MS,
    enabled: isBeingDeleted,
    refetchOnWindowFocus: () => 'always',
  });
  const hasDot = isBeingDeleted || me?.emailVerified === false;
  useEffect(() => shellStore.getState().setMeDot(hasDot), [hasDot]);
  return null;
}
