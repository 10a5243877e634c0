import { act } from 'react-test-renderer';
import { callServer } from '@/core/callServer';
import { startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { useDraftField } from './useDraftField';

test('after a lost response, an API key is not created twice, even if the form was closed meanwhile', async () => {
  const { server } = await startPhone({ user: 'lin' });
  const countKeys = async () => (await callServer('listMyApiKeys')).items.length;
  const before = await countKeys();
  const open = () => renderHook(useDraftField, 'keyName');

  const first = await open();
  await act(async () => first.result.change('脚本'));
  for (const field of [first, await open()]) {
    await server.fault({ on: 'createMyApiKey', drop: 'response', times: 2 });
    const { send, text } = field.result;
    await expect(
      send((key) => callServer('createMyApiKey', { key, body: { name: text } })),
    ).rejects.toMatchObject({ kind: 'network' });
    await field.unmount();
  }
  expect(await countKeys()).toBe(before + 1);
});
