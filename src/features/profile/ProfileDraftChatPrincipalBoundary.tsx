import { useEffect, useRef } from 'react';
import { clearPendingWebQrLogin } from '@/core/navigation/webQrLogin';
import { usePrincipal } from '@/core/services';
import { clearVerificationEmail } from '@/features/auth/verificationEmail';

/** Forgets what one person had begun before the next one signs in. */
export function ProfileDraftChatPrincipalBoundary() {
  const principal = usePrincipal();
  const previous = useRef(principal);
  useEffect(() => {
    if (previous.current === principal) return;
    const hadPrincipal = previous.current !== null;
    previous.current = principal;
    clearVerificationEmail();
    // Whoever signs in to allow a login in a browser still finds it waiting.
    if (hadPrincipal) clearPendingWebQrLogin();
  }, [principal]);
  return null;
}
