import { act } from 'react';
import { renderHook } from '@/testing/renderHook';
import { useDraftedText } from './useDraftedText';

test.each([
  ['', ['新', null]],
  ['我想说', ['我想说', '新']],
])('with "%s" in the field, a new draft leaves %j there and above it', async (written, expected) => {
  let text = written;
  const changeText = (next: string) => {
    text = next;
  };
  const drafted = await renderHook(() => useDraftedText({ text, changeText }), null);
  await act(async () => drafted.result.take('新'));
  expect([text, drafted.result.waiting]).toEqual(expected);
});
