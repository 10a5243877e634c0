import type { LayoutChangeEvent } from 'react-native';

/** What has had the focus, the newest last, and where in the window it stood. */
let trail: HTMLElement[] = [];
const spots = new WeakMap<Element, DOMRect>();
/** Where the newest stands. When it is removed, this stays in what is left around it. */
const place = document.createRange();
/** A finger or a mouse needs no focus, and a field that took it by itself would open the phone's keyboard. */
let isByKeys = false;

const CONTROLS = 'a[href], button, input, textarea, [tabindex="0"]';
const WRITING = '[data-writing]';
const OFFER = '[data-offer]';
/** With the list around it, and no further: pages that are wider than the screen stay where they are. */
const WHOLE = { block: 'nearest', inline: 'nearest', container: 'nearest' } as const;
/** Out of use and not only busy, as the button for the next page on the last one. */
const DONE = ':disabled:not([aria-busy=true])';

const missesFocus = (): boolean =>
  isByKeys && document.hasFocus() && document.activeElement === document.body;

/** What has come in the place of what is gone, or else what stands before it. */
function focusNearby({ startContainer, startOffset }: Range): void {
  if (!(startContainer instanceof Element)) return;
  const next = startContainer.childNodes[startOffset];
  const controls = [...startContainer.querySelectorAll<HTMLElement>(CONTROLS)];
  const name = trail.at(-1)?.ariaLabel;
  const again = controls.find((control) => name && control !== trail.at(-1) && control.ariaLabel === name);
  if (again) {
    // It may not be in use yet, as the button for the next page while a chapter is laid out.
    again.focus();
    return;
  }
  const isBefore = (control: HTMLElement) =>
    !next || (control.compareDocumentPosition(next) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
  const before = controls.filter(isBefore);
  for (const control of [...controls.slice(before.length), ...before.reverse()]) {
    control.focus();
    if (!missesFocus()) return;
  }
}

/** What is left around a place, as far as something there can have the focus. */
function surroundings({ startContainer }: Range): Node | null {
  let around: Node | null = startContainer;
  while (around && !(around instanceof Element && around.querySelector(CONTROLS))) around = around.parentNode;
  return around;
}

/** The row of what was deleted may hold a record out of sight by now. What stands there instead is meant. */
function inItsPlace(control: HTMLElement): HTMLElement {
  const spot = spots.get(control);
  const { top, bottom, height } = control.getBoundingClientRect();
  if (!spot || height === 0 || (bottom > 0 && top < window.innerHeight)) return control;
  let list = control.parentElement;
  while (list && !/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement;
  const there = document.elementsFromPoint(spot.x + spot.width / 2, spot.y + spot.height / 2);
  // A toast may lie over it.
  let heir = there.find((each) => list?.contains(each)) ?? null;
  while (heir && !heir.matches(CONTROLS)) heir = heir.querySelector(CONTROLS) ?? heir.parentElement;
  return (heir as HTMLElement | null) ?? control;
}

/**
 * Whoever is only busy, or covered by another page, gets the focus again when that is over. From what is gone
 * it goes back to what had it before, as from a page to the row that has opened it. Where that stands further
 * away than what has come in its place, as after a step of a form, it goes there.
 */
function giveBack(): void {
  const newest = trail.at(-1);
  const last = trail.findLast((control) => control.isConnected);
  const isNear = last === newest || surroundings(place)?.contains(last ?? null) === true;
  const isDone = last === newest && newest?.matches(DONE) === true;
  if (missesFocus() && isNear && !isDone && last) inItsPlace(last).focus();
  const fields = [...document.querySelectorAll<HTMLElement>(WRITING)];
  // What a row has unfolded is nearer than the field below the list.
  const isInRow = !isNear && !fields.some((field) => place.startContainer.contains(field));
  if (missesFocus() && isInRow) focusNearby(place);
  // Whoever has opened a conversation or sent a message goes on writing.
  if (missesFocus()) for (const field of fields) field.focus();
  if (missesFocus() && (isDone || !isNear)) focusNearby(place);
  if (!missesFocus()) changes.disconnect();
}

const changes = new MutationObserver(giveBack);

/** A row with the focus may move away, and a button that unfolds a row ends up below what it has unfolded. */
export function stayInSight(): void {
  const control = document.activeElement as HTMLElement | null;
  if (!isByKeys || !control) return;
  requestAnimationFrame(() => {
    if (control === document.activeElement) inItsPlace(control).focus();
  });
}

/** The toast whose offer has been visited. A window that opens draws it anew. */
let visited: string | undefined;

/**
 * What a toast offers stands behind the whole page, and only for a while. The next step leads there, and the
 * one after that goes on from where one was.
 */
function visitOffer(event: KeyboardEvent): void {
  const offer = event.key === 'Tab' ? document.querySelector<HTMLElement>(OFFER) : null;
  if (!offer) return;
  if (offer === document.activeElement) {
    trail.findLast((control) => control !== offer && control.isConnected)?.focus();
  } else if (offer.dataset.offer !== visited) {
    visited = offer.dataset.offer;
    offer.focus();
    event.preventDefault();
  }
}

/**
 * Recycled rows stand in the page in any order. The keyboard meets them in that of their `readingOrder`, which their
 * parent has to ask for. A rule with `:has` could do so, but the browser would check it at every change of the page.
 */
export function orderRows({ nativeEvent }: LayoutChangeEvent): void {
  const { target: row } = nativeEvent as unknown as { target: HTMLElement };
  row.parentElement?.style.setProperty('reading-flow', 'source-order');
}

/**
 * A browser takes the focus from what is removed, hidden or disabled, and gives it to nobody. Whoever uses
 * the keyboard or hears the screen would have to begin at the top.
 */
export function keepFocus(): void {
  const first = { capture: true, passive: true };
  document.addEventListener('pointerdown', () => (isByKeys = false), first);
  document.addEventListener('keydown', ({ key }) => (isByKeys ||= key === 'Tab'), first);
  document.addEventListener('keydown', visitOffer);
  document.addEventListener('focusin', ({ target }) => {
    const control = target as HTMLElement;
    trail = [...trail.filter((each) => each.isConnected && each !== control), control];
    place.setStartBefore(control);
    place.collapse(true);
    if (!isByKeys) return;
    // Of what is half out of sight, a browser thinks that it can be seen.
    control.scrollIntoView(WHOLE);
    const spot = control.getBoundingClientRect();
    spots.set(control, spot);
    // `page.css` draws the frame that marks it inside.
    if (spot.width >= window.innerWidth) control.dataset.wide = '';
  });
  document.addEventListener('focusout', ({ relatedTarget }) => {
    if (relatedTarget || !isByKeys) return;
    changes.observe(document, { subtree: true, childList: true, attributeFilter: ['disabled', 'inert'] });
    setTimeout(giveBack);
  });
}
