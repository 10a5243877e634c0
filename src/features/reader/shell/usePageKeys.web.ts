import { useEffect, useEffectEvent } from 'react';

const STEPS: Record<string, 1 | -1> = { ArrowRight: 1, PageDown: 1, ' ': 1, ArrowLeft: -1, PageUp: -1 };

/** Turns pages with the keys that move through a text everywhere else. */
export function usePageKeys(turn: (step: 1 | -1) => void, enabled: boolean): void {
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    const step = STEPS[event.key];
    if (!step || event.altKey || event.ctrlKey || event.metaKey) return;
    // Fields move their caret with these keys, and a space presses a button.
    const taken =
      event.key === ' ' ? 'input, textarea, [role=dialog], [role=button]' : 'input, textarea, [role=dialog]';
    if (event.target instanceof Element && event.target.closest(taken)) return;
    event.preventDefault();
    turn(step);
  });
  useEffect(() => {
    if (!enabled) return;
    const listen = (event: KeyboardEvent) => onKey(event);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, [enabled]);
}
