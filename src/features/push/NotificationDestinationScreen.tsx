import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { TAB_ROOTS } from '@/core/navigation';
import { returnTo } from '@/shell/returnTo';
import { LoadingState } from '@/ui/state';

/**
 * The address of a notification contains only its ID, not its destination, so this screen opens the messages. A tap on
 * a notification does not need it.
 */
export function NotificationDestinationScreen(_props: { notificationId: string }) {
  useFocusEffect(useCallback(() => returnTo(TAB_ROOTS.chat), []));
  return <LoadingState label="正在打开通知" rows={0} />;
}
