import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { services } from '@/core/services';
import type { AuthSnapshot } from '@/core/session/types';
import { hasUnsentText } from '@/core/unsent';
import { describeExpiredSession } from '@/ui/state/describeError';

const hasExpired = ({ end }: AuthSnapshot) => end === 'expired' || end === 'not-stored';

/**
 * The reason for a new sign-in when the session has ended by itself, otherwise null. It also says whether the device has
 * kept texts: without that, a text whose page has disappeared looks lost.
 */
export function useExpiredReason(): string | null {
  const { store } = services().session;
  const isExpired = useStore(store, hasExpired);
  const isSignedOut = useStore(store, ({ status }) => status === 'anonymous');
  const [reason, setReason] = useState(isExpired ? describeExpiredSession(false) : null);
  useEffect(() => {
    // The reason stays the same while the user signs in. Texts are only known to be kept when the session has ended.
    if (!isSignedOut) return;
    if (!isExpired) {
      setReason(null);
      return;
    }
    let isCurrent = true;
    hasUnsentText().then((isTextKept) => isCurrent && setReason(describeExpiredSession(isTextKept)));
    return () => {
      isCurrent = false;
    };
  }, [isExpired, isSignedOut]);
  return reason;
}
