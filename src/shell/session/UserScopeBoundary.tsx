import { Fragment, type ReactNode } from 'react';
import { useCurrentUserId } from '@/core/services';

/** What is in here begins anew with every person, and with nobody: it need not watch who is signed in. */
export function UserScopeBoundary({ children }: { children: ReactNode }) {
  return <Fragment key={useCurrentUserId() ?? 'nobody'}>{children}</Fragment>;
}
