import { callServer } from '@/core/callServer';
import { startPhone } from '@/testing/phone';

test('from the moment somebody signs out, what everybody may read is read for nobody', async () => {
  const { app, server } = await startPhone({ person: 'lin' });
  await server.clearRequests();
  const signedOut = app.session.logout();
  await callServer('listWikiPages');
  await signedOut;
  const sent = (await server.requests()).map(({ target, hadToken }) => [target, hadToken]);
  expect(new Map(sent as [string, boolean][])).toEqual(
    new Map([
      ['listWikiPages', false],
      ['logout', true],
    ]),
  );
});
