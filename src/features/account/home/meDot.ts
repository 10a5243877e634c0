import { useEffect } from 'react';
import type { MeRecord } from '@/core/contract/records/account';
import { useDeletionPending } from '@/core/session/gatewayStore';
import { shellStore } from '@/shell/shellStore';

/** Shows a dot on the settings tab while the email is unverified or a deletion is scheduled. */
export function useMeDot(me: Pick<MeRecord, 'emailVerified'> | null | undefined): void {
  const isBeingDeleted = useDeletionPending() !== null;
  const isWaiting = isBeingDeleted || me?.emailVerified === false;
  useEffect(() => shellStore.getState().setMeDot(isWaiting), [isWaiting]);
}
