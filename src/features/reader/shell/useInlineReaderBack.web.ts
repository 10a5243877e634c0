import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

const CAPTURE = { capture: true, once: true };
const keepToItself = (event: Event) => event.stopImmediatePropagation();

let lastReader = 0;

/**
 * A browser takes its step back before anybody could say no. So an open reader is an entry of its own in the history,
 * of which the navigator knows nothing.
 */
export function useInlineReaderBack(active: boolean, onBack: () => void): void {
  const navigation = useNavigation();
  const close = useEffectEvent(onBack);
  useEffect(() => {
    if (!active) return;
    lastReader += 1;
    const reader = lastReader;
    history.pushState({ ...history.state, reader }, '');
    // The comments or a sign-in may lie over the reader. The step back from there is theirs.
    let isCovered = false;
    const stopCovering = navigation.addListener('blur', () => {
      isCovered = true;
    });
    const stopUncovering = navigation.addListener('focus', () => {
      // The navigator hears of that step first, and writes the entry anew.
      setTimeout(() => {
        if (!isCovered) return;
        isCovered = false;
        history.replaceState({ ...history.state, reader }, '');
      });
    });
    const onStepBack = (event: Event) => {
      if (isCovered) return;
      keepToItself(event);
      close();
    };
    window.addEventListener('popstate', onStepBack, true);
    return () => {
      stopCovering();
      stopUncovering();
      window.removeEventListener('popstate', onStepBack, true);
      // Closed by its own button. After a way that leads elsewhere the entry stays behind.
      if (history.state?.reader !== reader) return;
      window.addEventListener('popstate', keepToItself, CAPTURE);
      history.back();
    };
  }, [active, navigation]);
}
