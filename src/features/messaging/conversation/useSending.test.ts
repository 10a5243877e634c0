import { act } from 'react-test-renderer';
import { renderHook } from '@/testing/renderHook';
import { useSending } from './useSending';

test('a conversation that is left and opened again still sends, and only one thing at a time', async () => {
  const open = () => renderHook(() => useSending('lin', 'zhouyou'), null);
  let arrive = () => {};
  const sent: string[] = [];
  const first = await open();
  await act(async () => {
    first.result.run(async () => {
      await new Promise<void>((resolve) => {
        arrive = resolve;
      });
      sent.push('first');
    });
  });
  const second = await open();
  const other = await renderHook(() => useSending('lin', 'suqing'), null);
  expect([second.result.isSending, other.result.isSending]).toEqual([true, false]);
  await act(() => second.result.run(async () => void sent.push('beside it')));
  await act(async () => arrive());
  expect(second.result.isSending).toBe(false);
  await act(() => second.result.run(async () => void sent.push('second')));
  expect(sent).toEqual(['first', 'second']);
});
