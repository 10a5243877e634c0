import { Fragment, type ReactNode } from 'react';
import { useCurrentUserId } from '@/core/services';

/** Resets its content at every sign-in and sign-out, so that the content need not watch who is signed in. */
export function UserScopeBoundary({ children }: { children: ReactNode }) {
  return <Fragment key={useCurrentUserId() ?? 'signed-out'}>{children}</Fragment>;
}
