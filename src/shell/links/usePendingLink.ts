import { useEffect, useState } from 'react';
import { clearUnclaimedLink, peekUnclaimedLink, subscribeUnclaimedLink } from '@/core/navigation';

/**
 * For a screen that can open some links in the browser: returns the latest link that `accept` allows, also when it
 * arrives while the screen is open. `accept` has to be the same function in every render.
 */
export function useUnclaimedLink(accept: (url: string) => boolean): string | null {
  const [link, setLink] = useState<string | null>(null);
  useEffect(() => {
    const take = () => {
      const url = peekUnclaimedLink();
      if (url === null || !accept(url)) return;
      clearUnclaimedLink();
      setLink(url);
    };
    take();
    return subscribeUnclaimedLink(take);
  }, [accept]);
  return link;
}
