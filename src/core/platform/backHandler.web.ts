import { backHandlers, pressBack } from './web/backKey';

// Escape is the browser's back key. An open dialog hears its release first and keeps it from the window.
let pressed = false;

/** A text field keeps the keys that are pressed in it from the window that hears them last. */
const BEFORE_FIELDS = { capture: true };

/**
 * Whoever writes in a page does not mean to leave it. A sheet closes with its field, and a browser's own
 * dialog alone.
 */
const isKept = (target: Element) =>
  target.closest('dialog') !== null ||
  (target.matches('input:read-write, textarea:read-write') && !target.closest('[data-sheet]'));

function onKeyDown({ key, isComposing, target }: KeyboardEvent) {
  // Escape also drops what an input method is composing, and means nothing else then.
  pressed = key === 'Escape' && !isComposing && !(target instanceof Element && isKept(target));
}

function onKeyUp(event: KeyboardEvent) {
  if (event.key !== 'Escape' || !pressed) return;
  pressed = false;
  pressBack();
}

export function registerAndroidBackHandler(handler: () => boolean): () => void {
  if (backHandlers.length === 0) {
    window.addEventListener('keydown', onKeyDown, BEFORE_FIELDS);
    window.addEventListener('keyup', onKeyUp);
  }
  backHandlers.push(handler);
  return () => {
    const index = backHandlers.lastIndexOf(handler);
    if (index < 0) return;
    backHandlers.splice(index, 1);
    if (backHandlers.length > 0) return;
    window.removeEventListener('keydown', onKeyDown, BEFORE_FIELDS);
    window.removeEventListener('keyup', onKeyUp);
  };
}
