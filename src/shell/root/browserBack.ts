import { backHandlers, pressBack } from '@/core/platform/web/backKey';
import { closeTopWindow, hasOpenWindow } from '@/ui/sheets/openWindows';

/** The number of pages that the browser's back button has just gone back. */
let stepsBack = 0;
let isReturning = false;

/**
 * A page cannot keep the browser from going back. So while something is open over the page, this returns to it before
 * the router notices, and closes what is open instead, as Escape does.
 */
export function closeOnBrowserBack(): void {
  // Older browsers do not say whether the user has caused a step.
  if (!('navigation' in window)) return;
  const { navigation } = window;
  navigation.addEventListener('navigate', ({ navigationType, userInitiated, destination }) => {
    if (navigationType !== 'traverse') return;
    stepsBack = userInitiated ? (navigation.currentEntry?.index ?? 0) - destination.index : 0;
  });
  window.addEventListener('popstate', (event) => {
    if (isReturning) {
      isReturning = false;
      event.stopImmediatePropagation();
      if (!closeTopWindow()) pressBack();
    } else if (stepsBack > 0 && (hasOpenWindow() || backHandlers.length > 1)) {
      isReturning = true;
      event.stopImmediatePropagation();
      history.go(stepsBack);
    }
  });
}
