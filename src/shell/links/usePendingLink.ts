import { useEffect, useState } from 'react';
import { clearPendingLink, peekPendingLink, subscribePendingLink } from '@/core/navigation';

/**
 * For a screen that can open some links in the browser: returns the latest link that `accept` allows, also when it
 * arrives while the screen is open. `accept` has to be the same function in every render.
 */
export function usePendingLink(accept: (url: string) => boolean): string | null {
  const [link, setLink] = useState<string | null>(null);
  useEffect(() => {
    const take = () => {
      const url = peekPendingLink();
      if (url === null || !accept(url)) return;
      clearPendingLink();
      setLink(url);
    };
    take();
    return subscribePendingLink(take);
  }, [accept]);
  return link;
}
