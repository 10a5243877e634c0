import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

const CAPTURE = { capture: true, once: true };
const stopEvent = (event: Event) => event.stopImmediatePropagation();

let lastReader = 0;

/** In newer browsers, `browserBack.ts` closes everything that is open, also the reader. */
const closesOnBrowserBack = 'navigation' in window;

/**
 * Browsers go back without asking the app. So in older ones, an open reader adds its own entry to the history, which the
 * navigator does not know.
 */
export function useInlineReaderBack(active: boolean, onBack: () => void): void {
  const navigation = useNavigation();
  const close = useEffectEvent(onBack);
  useEffect(() => {
    if (!active || closesOnBrowserBack) return;
    lastReader += 1;
    const reader = lastReader;
    const entry = () => ({ ...history.state, reader });
    // If the screen opens together with the reader, the navigator has to add the screen's entry first.
    const timer = setTimeout(() => history.pushState(entry(), ''));
    // When the user returns to the reader, the navigator overwrites this entry first. Mark it again afterwards.
    const markEntry = () => setTimeout(() => history.replaceState(entry(), ''));
    const stopListening = navigation.addListener('focus', markEntry);
    const onStepBack = (event: PopStateEvent) => {
      // Another screen covers the reader, such as the comments or a sign-in. Going back closes that screen.
      if (!navigation.isFocused()) return;
      if (event.state?.reader === reader) {
        markEntry();
        return;
      }
      stopEvent(event);
      close();
    };
    window.addEventListener('popstate', onStepBack, true);
    return () => {
      clearTimeout(timer);
      stopListening();
      window.removeEventListener('popstate', onStepBack, true);
      // The reader was closed with its own button, so its entry is removed. When the user has opened another screen,
      // the entry stays in the history.
      if (history.state?.reader !== reader || !navigation.isFocused()) return;
      window.addEventListener('popstate', stopEvent, CAPTURE);
      history.back();
    };
  }, [active, navigation]);
}
