import { formatZhDate, formatZhDateTime } from './zhDate';

test("a timestamp is shown in the device's time zone", () => {
  const morning = new Date(2026, 0, 5, 8, 3).toISOString();
  expect(formatZhDate(morning)).toBe('2026年1月5日');
  expect(formatZhDateTime(morning)).toBe('2026年1月5日 08:03');
});

test.each([null, 0, '  ', 'soon'])('%j is no date', (value) => expect(formatZhDate(value)).toBeNull());
