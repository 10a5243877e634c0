import { act } from 'react-test-renderer';
import { openApp } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { prepareReaderDocument } from '../engine/preparation/prepareReaderDocument';
import { useOpenText } from './useOpenText';

const read = (text: string, canonicalMarkdown = false) =>
  prepareReaderDocument({ canonicalSource: text, canonicalMarkdown });

test('a text that is being read gives way to one that says the same, and to another one only on request', async () => {
  openApp();
  const onReloadSource = jest.fn();
  const reader = await renderHook(
    (latest: ReturnType<typeof read>) => useOpenText(latest, { onReloadSource }),
    read('一\n\n二'),
  );
  const source = () => reader.result.document.selectionSource;

  await reader.update(read('一\n\n**二**', true));
  expect(source()).toBe('一\n\n**二**');

  await reader.update(read('一\n\n三'));
  expect(source()).toBe('一\n\n**二**');
  await act(async () => reader.result.selectionOptions.onReloadSource?.('quietly'));
  expect(source()).toBe('一\n\n**二**');
  expect(reader.result.selectionOptions.unavailableReason).toBe('expired-or-mismatch');

  await act(async () => reader.result.selectionOptions.onReloadSource?.());
  expect(source()).toBe('一\n\n三');
  expect(onReloadSource).toHaveBeenCalledTimes(2);
});
