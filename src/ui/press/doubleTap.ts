const DOUBLE_TAP_MS = 300;

/** Returns a function that recognises the second of two quick presses on the same control. */
export function createDoubleTap<Name>() {
  let previous: { name: Name; at: number } | null = null;
  return (name: Name, now: number): boolean => {
    const isSecond = previous?.name === name && now - previous.at < DOUBLE_TAP_MS;
    previous = { name, at: now };
    return isSecond;
  };
}
