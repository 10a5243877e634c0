import { act } from 'react-test-renderer';
import { callServer } from '@/core/callServer';
import { startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { useDraftField } from './useDraftField';

test('after a lost response, an API key is not created twice, even if the user creates others meanwhile', async () => {
  const { server } = await startPhone({ user: 'zhou' });
  /** Opens the form, and returns how many keys exist after the request. */
  async function create(name: string) {
    const field = await renderHook(useDraftField, 'keyName');
    await act(async () => field.result.change(name));
    const request = (key?: string) => callServer('createMyApiKey', { key, body: { name } });
    await act(async () => {
      await field.result.send(name, request).catch(() => {});
    });
    const { text, forget } = field.result;
    await field.unmount();
    return { text, forget, count: (await callServer('listMyApiKeys')).items.length };
  }

  await server.fault({ on: 'createMyApiKey', drop: 'response', times: 2 });
  expect(await create('脚本')).toMatchObject({ count: 1, text: '脚本' });
  expect(await create('备份')).toMatchObject({ count: 2, text: '' });
  expect(await create('脚本')).toMatchObject({ count: 2, text: '' });

  await server.fault({ on: 'createMyApiKey', drop: 'response', times: 2 });
  const { count, forget } = await create('脚本');
  expect(count).toBe(3);
  forget('脚本');
  expect(await create('脚本')).toMatchObject({ count: 4 });
});
