import { backHandlers, pressBack, reportOpened } from './web/backKey';

// In the browser, Escape is the back button. An open dialog receives the "keyup" first and stops it.
let pressed = false;

/** Text fields stop the events of their keys. Capturing receives them before that. */
const BEFORE_FIELDS = { capture: true };

/** Escape in a text field does not leave the page, but it closes a sheet. The browser closes its own dialogs. */
const ignoresEscape = (target: Element) =>
  target.closest('dialog') !== null ||
  (target.matches('input:read-write, textarea:read-write') && !target.closest('[data-sheet]'));

function onKeyDown({ key, isComposing, target }: KeyboardEvent) {
  // While an input method is composing text, Escape only cancels that text.
  pressed = key === 'Escape' && !isComposing && !(target instanceof Element && ignoresEscape(target));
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
  if (backHandlers.length > 1) reportOpened();
  return () => {
    const index = backHandlers.lastIndexOf(handler);
    if (index < 0) return;
    backHandlers.splice(index, 1);
    if (backHandlers.length > 0) return;
    window.removeEventListener('keydown', onKeyDown, BEFORE_FIELDS);
    window.removeEventListener('keyup', onKeyUp);
  };
}
