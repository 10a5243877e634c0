import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { TAB_ROOTS } from '@/core/navigation';
import { returnTo } from '@/shell/returnTo';
import { LoadingState } from '@/ui/state';

/**
 * The address of a single notification. A tap leads to its place directly; the address alone does not say which that
 * is, and leads to the messages.
 */
export function NotificationDestinationScreen(_props: { notificationId: string }) {
  useFocusEffect(useCallback(() => returnTo(TAB_ROOTS.chat), []));
  return <LoadingState label="正在打开通知" rows={0} />;
}
