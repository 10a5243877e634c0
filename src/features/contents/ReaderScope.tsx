import { Fragment, type ReactNode, useState } from 'react';
import { usePrincipal } from '@/core/services';

/**
 * What is in here begins anew when the person leaves who has been reading. Somebody who signs in, to save an excerpt
 * for example, reads on.
 */
export function ReaderScope({ children }: { children: ReactNode }) {
  const principal = usePrincipal();
  const [{ reader, round }, setScope] = useState({ reader: principal, round: 0 });
  if (reader !== principal) setScope({ reader: principal, round: reader ? round + 1 : round });
  return <Fragment key={round}>{children}</Fragment>;
}
