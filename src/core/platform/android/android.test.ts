import type { Notification } from 'expo-notifications';
import { androidPermissionState, androidPermissionsAdapter } from './permissions';
import { androidPushAdapter } from './push';
import { payloadOf } from './pushPayload';

let mockNotifications: object;
jest.mock('expo-notifications', () => ({
  IosAuthorizationStatus: { PROVISIONAL: 3 },
  getPermissionsAsync: async () => mockNotifications,
  requestPermissionsAsync: async () => mockNotifications,
}));

test.each([
  [undefined, 'undetermined'],
  [{ granted: true, status: 'granted', canAskAgain: false }, 'granted'],
  [{ granted: false, status: 'undetermined', canAskAgain: true }, 'undetermined'],
  [{ granted: false, status: 'denied', canAskAgain: true }, 'denied'],
  [{ granted: false, status: 'denied', canAskAgain: false }, 'blocked'],
  [{ granted: false, status: 'undetermined', canAskAgain: false }, 'blocked'],
])('the permission %j counts as %s', (response, state) => {
  expect(androidPermissionState(response)).toBe(state);
});

test.each([
  ['the user was not asked yet', { granted: false, status: 'denied', canAskAgain: true }, 'undetermined'],
  [
    'the user has dismissed the dialog',
    { granted: false, status: 'denied', canAskAgain: false },
    'undetermined',
  ],
  ['an iPhone delivers silently', { granted: true, canAskAgain: true, ios: { status: 3 } }, 'provisional'],
])('when %s, the notification permission %j counts as %s', async (_, answer, permission) => {
  mockNotifications = answer;
  expect(await androidPushAdapter.createPort().getPermission()).toBe(permission);
});

test('a request that is denied without a dialog counts as denied until the user has opened the settings', async () => {
  mockNotifications = { granted: false, status: 'denied', canAskAgain: true };
  const port = androidPushAdapter.createPort();
  expect(await port.requestPermission('daily')).toBe('denied');
  expect(await port.getPermission()).toBe('denied');
  await androidPermissionsAdapter.openSettings();
  expect(await port.getPermission()).toBe('undetermined');
});

test.each([
  ['Firebase', { content: { data: { version: '1', type: 'dm_message' } }, trigger: null }],
  [
    'Apple',
    { content: { data: null }, trigger: { type: 'push', payload: { version: 1, type: 'dm_message' } } },
  ],
])('the payload of a notification from %s is the record that the server sent', (_, request) => {
  expect(payloadOf({ request } as unknown as Notification)).toEqual({ version: 1, type: 'dm_message' });
});
