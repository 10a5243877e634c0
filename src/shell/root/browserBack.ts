import { backHandlers, onOpened, pressBack } from '@/core/platform/web/backKey';
import { closeTopWindow, hasOpenWindow } from '@/ui/sheets/openWindows';

/** The number of pages that the browser's back button has just gone back. */
let stepsBack = 0;
let isReturning = false;
/** The entry that was added to the history of the first page. */
let addedKey: string | undefined;
let hasLeftAddedEntry = false;

/**
 * A page cannot keep the browser from going back. So while something is open over the page, this returns to it before
 * the router notices, and closes what is open instead, as Escape does.
 */
export function closeOnBrowserBack(): void {
  // Older browsers do not say whether the user has caused a step.
  if (!('navigation' in window)) return;
  const { navigation } = window;
  // From the first page, the browser would leave the app, and nothing could return. So that page gets a second entry.
  onOpened(() => {
    const previous = navigation.entries()[(navigation.currentEntry?.index ?? 0) - 1];
    if (previous?.sameDocument) return;
    history.pushState(history.state, '');
    addedKey = navigation.currentEntry?.key;
  });
  navigation.addEventListener('navigate', ({ navigationType, userInitiated, destination }) => {
    if (navigationType !== 'traverse') return;
    const { currentEntry } = navigation;
    stepsBack = userInitiated ? (currentEntry?.index ?? 0) - destination.index : 0;
    hasLeftAddedEntry =
      stepsBack === 1 && currentEntry?.key === addedKey && currentEntry?.url === destination.url;
  });
  window.addEventListener('popstate', (event) => {
    if (isReturning) {
      isReturning = false;
      event.stopImmediatePropagation();
      // A registered handler may decline, because nothing is open over its page. Then leave the page, as the user wanted.
      if (!closeTopWindow() && !pressBack()) history.go(navigation.currentEntry?.key === addedKey ? -2 : -1);
    } else if (stepsBack > 0 && (hasOpenWindow() || backHandlers.length > 1)) {
      isReturning = true;
      event.stopImmediatePropagation();
      history.go(stepsBack);
    } else if (hasLeftAddedEntry) {
      // Both entries show the same page, so the user wants to go further back.
      event.stopImmediatePropagation();
      history.back();
    }
  });
}
