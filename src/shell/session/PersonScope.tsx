import { Fragment, type ReactNode } from 'react';
import { usePrincipal } from '@/core/services';

/** What is in here begins anew with every person, and with nobody: it need not watch who is signed in. */
export function PersonScope({ children }: { children: ReactNode }) {
  return <Fragment key={usePrincipal() ?? 'nobody'}>{children}</Fragment>;
}
