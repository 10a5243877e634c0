import { callServer } from '@/core/callServer';
import { userQuery } from '@/core/serverQueries';
import { principalOf } from '@/core/session/principal';
import { startPhone } from '@/testing/phone';
import type { Fault } from '../../../../local-backend/control';
import { setDefaultPersona } from './setDefaultPersona';

const write = 'updateMyPreferences';

test.each<[string, Fault[], string, string]>([
  ['done', [], 'done', 'tea-table'],
  ['done while its answer is lost', [{ on: write, drop: 'answer' }], 'done', 'tea-table'],
  ['refused', [{ on: write, status: 422 }], 'unconfirmed', 'jinglan'],
  [
    'out of reach',
    [
      { on: write, drop: 'request' },
      { on: 'listPersonas', times: 9, drop: 'request' },
    ],
    'unknown',
    'jinglan',
  ],
])('a new default assistant: %s', async (_case, faults, outcome, shown) => {
  const { app, server } = await startPhone({ person: 'lin' });
  const userId = principalOf(app.session) ?? '';
  const list = userQuery(userId, 'listPersonas');
  await app.queryClient.fetchQuery(list);
  await app.queryClient.fetchQuery(userQuery(userId, 'getMe'));
  for (const fault of faults) await server.fault(fault);

  expect(await setDefaultPersona(userId, 'tea-table')).toBe(outcome);
  expect(app.queryClient.getQueryData(list.queryKey)?.defaultPersonaSlug).toBe(shown);
  await server.clearFaults();
  const me = await app.queryClient.fetchQuery(userQuery(userId, 'getMe'));
  expect(me.personalization.defaultPersonaSlug).toBe(
    (await callServer('getMe')).personalization.defaultPersonaSlug,
  );
});
