import { writeCacheFile } from '@/core/platform/files';
import { startPhone } from '@/testing/phone';
import { loadMemberCaptions } from '../captions/useCaptions';
import { createPlaybackGrant } from './playbackGrant';

jest.mock('@/core/platform/files', () => ({
  writeCacheFile: jest.fn().mockRejectedValue(new Error('the device is full')),
  deleteCacheDirectory: jest.fn(),
}));

test('captions are stored for the user, unless they load only after a sign-out', async () => {
  const { app } = await startPhone({ user: 'lin' });
  const on = { flagEnabled: true };
  await createPlaybackGrant('huxi-000012', on);
  const load = () => loadMemberCaptions(app.session.getSnapshot().userId ?? '', 'huxi-000012', 'en', on);
  expect(await load()).toMatch(/^WEBVTT/);
  expect(writeCacheFile).toHaveBeenCalledTimes(1);

  const { invoke } = app;
  jest.spyOn(app, 'invoke').mockImplementationOnce(async (...call) => {
    const response = await invoke(...call);
    await app.session.clearLocal();
    return response as never;
  });
  expect(await load()).toMatch(/^WEBVTT/);
  expect(writeCacheFile).toHaveBeenCalledTimes(1);
});
