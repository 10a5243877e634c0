import { nextReaderContentScale, readerMetricsKey } from './contentScale';

test.each([
  ['a little too high', 1, 516 * 1.015, 516, 1],
  ['too high', 1, 600, 516, 0.86],
  ['still too high', 0.86, 530, 516, 0.82],
  ['twice as high', 0.75, 1032, 516, 0.7],
  ['not measured', 0.9, 0, 516, 0.9],
  ['without room', 0.9, 100, -4, 0.9],
  ['with a spoilt scale', Number.NaN, 600, 516, 1],
])('prose %s', (_, scale, measured, room, next) => {
  expect(nextReaderContentScale(scale, measured, room)).toBe(next);
});

test('sizes that look the same share their scale', () => {
  const metrics = {
    fontSize: 24,
    lineHeight: 1.75,
    letterSpacing: 0,
    pageWidth: 'medium',
    fontId: 'system',
  } as const;
  expect(readerMetricsKey({ ...metrics, width: 390.2, height: 559.9, fontScale: 1 })).toBe(
    '390|560|24|1.75|0|medium|system|100',
  );
});
