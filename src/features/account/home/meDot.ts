import { useEffect } from 'react';
import type { MeRecord } from '@/core/contract/records/account';
import { useDeletionPending } from '@/core/session/gatewayStore';
import { shellStore } from '@/shell/shellStore';

/** Lights the dot on the settings tab while the account waits for something that its owner can do there. */
export function useMeDot(me: Pick<MeRecord, 'emailVerified'> | null | undefined): void {
  const isBeingDeleted = useDeletionPending() !== null;
  const isWaiting = isBeingDeleted || me?.emailVerified === false;
  useEffect(() => shellStore.getState().setMeDot(isWaiting), [isWaiting]);
}
