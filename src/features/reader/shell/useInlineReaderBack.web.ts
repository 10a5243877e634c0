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
    const entry = () => ({ ...history.state, reader });
    // A screen that opens with its reader has no entry of its own yet.
    const opening = setTimeout(() => history.pushState(entry(), ''));
    // Whenever somebody comes back to the reader, the navigator writes the entry anew, and does so first.
    const markAgain = () => setTimeout(() => history.replaceState(entry(), ''));
    const stopListening = navigation.addListener('focus', markAgain);
    const onStepBack = (event: PopStateEvent) => {
      // The comments or a sign-in may lie over the reader. The step back from there is theirs.
      if (!navigation.isFocused()) return;
      if (event.state?.reader === reader) {
        markAgain();
        return;
      }
      keepToItself(event);
      close();
    };
    window.addEventListener('popstate', onStepBack, true);
    return () => {
      clearTimeout(opening);
      stopListening();
      window.removeEventListener('popstate', onStepBack, true);
      // Closed by its own button. After a way that leads elsewhere the entry stays behind.
      if (history.state?.reader !== reader || !navigation.isFocused()) return;
      window.addEventListener('popstate', keepToItself, CAPTURE);
      history.back();
    };
  }, [active, navigation]);
}
