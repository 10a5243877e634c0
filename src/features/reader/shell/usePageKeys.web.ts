import { useEffect, useEffectEvent } from 'react';

const STEPS: Record<string, 1 | -1> = { ArrowRight: 1, PageDown: 1, ' ': 1, ArrowLeft: -1, PageUp: -1 };

/** Turns pages with the arrow keys, Page Up, Page Down and the space bar. */
export function usePageKeys(turn: (step: 1 | -1) => void, enabled: boolean): void {
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    const step = STEPS[event.key];
    if (!step || event.altKey || event.ctrlKey || event.metaKey) return;
    // Text fields need these keys to move the cursor, and the space bar presses buttons.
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
