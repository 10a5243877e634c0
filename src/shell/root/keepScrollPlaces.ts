/**
 * A page that lies below another is hidden, and a browser scrolls what it hides back to its top. This puts it back where
 * it was.
 */
export function keepScrollPlaces(): void {
  const places = new WeakMap<Element, number>();
  const hidden = new WeakSet<Element>();
  const sizes = new ResizeObserver((entries) => {
    for (const { target } of entries) {
      if (target.clientHeight === 0) hidden.add(target);
      else if (hidden.delete(target)) target.scrollTop = places.get(target) ?? 0;
    }
  });
  document.addEventListener(
    'scroll',
    ({ target }) => {
      if (!(target instanceof Element) || target.clientHeight === 0 || hidden.has(target)) return;
      places.set(target, target.scrollTop);
      sizes.observe(target);
    },
    { capture: true, passive: true },
  );
}
