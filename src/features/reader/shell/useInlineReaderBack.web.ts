import { useEffect, useEffectEvent } from 'react';

const CAPTURE = { capture: true, once: true };
const keepToItself = (event: Event) => event.stopImmediatePropagation();

let lastReader = 0;

/**
 * A browser takes its step back before anybody could say no. So an open reader is an entry of its own in the history,
 * of which the navigator knows nothing.
 */
export function useInlineReaderBack(active: boolean, onBack: () => void): void {
  const close = useEffectEvent(onBack);
  useEffect(() => {
    if (!active) return;
    lastReader += 1;
    const reader = lastReader;
    history.pushState({ ...history.state, reader }, '');
    const onStepBack = (event: Event) => {
      keepToItself(event);
      close();
    };
    window.addEventListener('popstate', onStepBack, CAPTURE);
    return () => {
      window.removeEventListener('popstate', onStepBack, CAPTURE);
      // Closed by its own button. After a way that leads elsewhere the entry stays behind.
      if (history.state?.reader !== reader) return;
      window.addEventListener('popstate', keepToItself, CAPTURE);
      history.back();
    };
  }, [active]);
}
