import { useEffect, useState } from 'react';
import { peekPendingVerifyEmailToken, subscribePendingVerifyEmailToken } from '@/shell/links/verifyEmailLink';
import { VerifyEmailByHand } from './verify/VerifyEmailByHand';
import { VerifyEmailLinkResult } from './verify/VerifyEmailLinkResult';

interface LinkDelivery {
  token: string;
  /** Counts the links that have opened this screen. */
  delivery: number;
}

/** Returns the token of the link that was opened last, or `held` if no other link has been opened since. */
function takeDelivery(held: LinkDelivery | null): LinkDelivery | null {
  const token = peekPendingVerifyEmailToken();
  if (!token || token === held?.token) return held;
  return { token, delivery: (held?.delivery ?? 0) + 1 };
}

/** Verifies the email with the link that has opened the app, or with a token that the user pastes. */
export function VerifyEmailScreen() {
  const [delivery, setDelivery] = useState(() => takeDelivery(null));
  useEffect(() => subscribePendingVerifyEmailToken(() => setDelivery(takeDelivery)), []);
  return delivery ? <VerifyEmailLinkResult {...delivery} /> : <VerifyEmailByHand />;
}
