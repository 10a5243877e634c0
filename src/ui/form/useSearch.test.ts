import { act } from 'react';
import { openApp } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { useFilterText } from './useSearch';

const useWords = (text: string) => useFilterText(text, (words) => '泡茶的次序'.includes(words));

test('a list keeps its rows while the letters of a half-typed word match none, until the user pauses', async () => {
  openApp();
  jest.useFakeTimers();
  const field = await renderHook(useWords, '');
  const type = async (text: string, restMs = 100) => {
    await field.update(text);
    await act(() => jest.advanceTimersByTimeAsync(restMs));
    return field.result;
  };
  expect(await type('泡')).toBe('泡');
  for (const text of ['泡c', '泡ch', '泡cha']) expect(await type(text)).toBe('泡');
  expect(await type('泡茶')).toBe('泡茶');
  expect(await type('泡茶x', 700)).toBe('泡茶x');
  jest.useRealTimers();
});
