const twoDigits = (number: number) => String(number).padStart(2, '0');

/**
 * Returns the date in the device's time zone, in the same form for all screens: 2026-01-05. Empty when the time is
 * invalid.
 */
export function localDay(text: string): string {
  const time = new Date(text);
  if (Number.isNaN(time.getTime())) return '';
  return [time.getFullYear(), twoDigits(time.getMonth() + 1), twoDigits(time.getDate())].join('-');
}
