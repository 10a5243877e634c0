import { useEffect, useState } from 'react';
import { clearUnclaimedLink, peekUnclaimedLink, subscribeUnclaimedLink } from '@/core/navigation';

const acceptAny = (_url: string) => true;

/**
 * Takes a link of our web site that no screen has claimed, so that each link goes to one taker. `accept` must stay
 * the same function from render to render.
 */
export function useUnclaimedLink(accept: (url: string) => boolean = acceptAny): string | null {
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
