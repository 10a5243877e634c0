import { act } from 'react';
import { callServer } from '@/core/callServer';
import { useUserQuery } from '@/core/serverQueries';
import { startPhone } from '@/testing/phone';
import { renderHook } from '@/testing/renderHook';
import { savePreferences } from './updatePreferences';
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

test('a new name is shown everywhere, and what the user types during the save stays', async () => {
  const { server } = await startPhone({ user: 'lin' });
  const view = await renderHook((isSaving: boolean) => {
    const me = useUserQuery('getMe').data;
    const profile = useUserQuery('getOwnMessagingProfile').data;
    return { me, profile, field: useDraftField('displayName', me?.displayName ?? '', isSaving) };
  }, false);
  await view.until(({ me, profile }) => me && profile);
  const before = view.result.field.text;
  await server.fault({ on: 'updateMyPreferences', delayMs: 300 });
  await act(async () => view.result.field.change('山间'));
  await view.update(true);
  const saving = savePreferences({ displayName: '山间' });
  await act(async () => view.result.field.change(before));
  await act(() => saving);
  await view.update(false);
  await view.until(({ me, profile }) => me?.displayName === '山间' && profile?.displayNickname === '山间');
  expect(view.result.field).toMatchObject({ text: before, isUnsaved: true });
});
