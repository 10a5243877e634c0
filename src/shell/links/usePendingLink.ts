import { useEffect, useState } from 'react';
import { clearUnclaimedLink, peekUnclaimedLink, subscribeUnclaimedLink } from '@/core/navigation';

/**
 * For a screen that goes on in the browser with links of its own kind, also with those that come while it is open.
 * `accept` must stay the same function from render to render.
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
