import type { ColorToken } from './tokens';

/** Returns the colour in a format that styles accept. */
export function resolveColor({ value, opacity }: ColorToken): string {
  if (opacity === undefined) return value;
  const digits = value.slice(1);
  const wide = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  const rgb = Number.parseInt(wide, 16);
  return `rgba(${(rgb >> 16) & 255}, ${(rgb >> 8) & 255}, ${rgb & 255}, ${opacity})`;
}
