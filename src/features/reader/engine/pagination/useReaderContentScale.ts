import { useState } from 'react';
import { nextReaderContentScale } from './contentScale';

/** The content scale for these metrics, and what tells it how high the prose of a page was drawn. */
export function useReaderContentScale(metricsKey: string) {
  const [found, setFound] = useState({ metricsKey, scale: 1 });
  return {
    scale: found.metricsKey === metricsKey ? found.scale : 1,
    observe(measured: number, proseRoom: number): void {
      setFound((last) => {
        const current = last.metricsKey === metricsKey ? last.scale : 1;
        const scale = nextReaderContentScale(current, measured, proseRoom);
        return last.metricsKey === metricsKey && scale === last.scale ? last : { metricsKey, scale };
      });
    },
  };
}
