import { useState } from 'react';
import { createDoubleTap } from './doubleTap';
import { SECOND_TAP_MS } from './SecondTapGuard';

/**
 * For a button whose next press takes back the last, as of what opens and closes: only the first of two quick
 * taps acts.
 */
export function useFirstTap() {
  const [isSecondTap] = useState(() => createDoubleTap<'button'>(SECOND_TAP_MS));
  return (act: () => unknown): void => {
    if (!isSecondTap('button', Date.now())) act();
  };
}
