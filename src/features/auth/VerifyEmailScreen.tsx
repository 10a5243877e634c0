import { useEffect, useState } from 'react';
import { peekPendingVerifyEmailToken, subscribePendingVerifyEmailToken } from '@/shell/links/verifyEmailLink';
import { VerifyEmailByHand } from './verify/VerifyEmailByHand';
import { VerifyEmailLinkResult } from './verify/VerifyEmailLinkResult';

interface LinkDelivery {
  token: string;
  /** Counts the links that have reached this screen. */
  delivery: number;
}

/** The newest link's token, when there is another one than before. */
function takeDelivery(held: LinkDelivery | null): LinkDelivery | null {
  const token = peekPendingVerifyEmailToken();
  if (!token || token === held?.token) return held;
  return { token, delivery: (held?.delivery ?? 0) + 1 };
}

/** Proves the user's address: by the link that opened the app, or by a token that they paste. */
export function VerifyEmailScreen() {
  const [delivery, setDelivery] = useState(() => takeDelivery(null));
  useEffect(() => subscribePendingVerifyEmailToken(() => setDelivery(takeDelivery)), []);
  return delivery ? <VerifyEmailLinkResult {...delivery} /> : <VerifyEmailByHand />;
}
