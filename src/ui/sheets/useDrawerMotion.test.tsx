import { act, renderHook } from '@testing-library/react-native';
import { useDrawerMotion } from './useDrawerMotion';

test('a drawer that closes while a finger pulls it is removed', async () => {
  jest.useFakeTimers();
  const { result, rerender } = await renderHook(
    ({ visible }: { visible: boolean }) => useDrawerMotion({ visible, onClose: () => {}, axis: 'y' }),
    { initialProps: { visible: true } },
  );
  result.current.setLength(400);
  result.current.pull(20);
  await rerender({ visible: false });
  result.current.pull(40);
  result.current.letGo(true);
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(result.current.isPresent).toBe(false);
});
