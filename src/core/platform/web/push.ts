import type { NativePushPort, PlatformAdapters, PushPermission, Removable } from '../types';
import { isLocalBuild } from './isLocalBuild';

// Push notifications do not reach the browser. For tests and development, send them from the console of the page:
//   dispatchEvent(new CustomEvent('quillspire:push', { detail: { event: 'received', payload: { … } } }))
// "received": a notification arrives while the app is open. "tapped": the user presses one. "token": the device has a
// new token, which is the payload. For a tap that starts the app, store the payload under LAST_TAP in the session
// storage before the page loads.

const PUSH_EVENT = 'quillspire:push';
const LAST_TAP = 'quillspire.push.last-tap';
const TOKEN = 'quillspire.push.token';

interface PushEventDetail {
  event: 'received' | 'tapped' | 'token';
  payload: unknown;
}

function listen(event: PushEventDetail['event'], callback: (payload: unknown) => void): Removable {
  const listener = (sent: CustomEvent<PushEventDetail>) => {
    if (sent.detail.event !== event) return;
    // Tells the sender that the event was received.
    sent.preventDefault();
    callback(sent.detail.payload);
  };
  window.addEventListener(PUSH_EVENT, listener as EventListener);
  return { remove: () => window.removeEventListener(PUSH_EVENT, listener as EventListener) };
}

const permissionOf = (permission: NotificationPermission): PushPermission =>
  permission === 'default' ? 'undetermined' : permission;

async function newToken(): Promise<string> {
  const token = crypto.randomUUID();
  localStorage.setItem(TOKEN, token);
  return token;
}

const port: NativePushPort = {
  getPermission: async () => permissionOf(Notification.permission),
  requestPermission: async () => permissionOf(await Notification.requestPermission()),
  async openSettings() {},
  getDeviceToken: async () => localStorage.getItem(TOKEN) ?? newToken(),
  rotateDeviceToken: newToken,
  abandonDeviceToken: async () => localStorage.removeItem(TOKEN),
  async ensureNotificationChannels() {},
  addTokenListener: (callback) => listen('token', (token) => callback(String(token))),
  addNotificationListener: (callback) => listen('received', callback),
  addResponseListener: (callback) => listen('tapped', callback),
  getLastResponsePayload: () => JSON.parse(sessionStorage.getItem(LAST_TAP) ?? 'null'),
  clearLastResponse: () => sessionStorage.removeItem(LAST_TAP),
  setBadgeCount: async () => false,
  async configureForegroundPresentation() {},
  async dismiss() {},
  async dismissAll() {},
};

export const webPushAdapter: PlatformAdapters['push'] = {
  supported: isLocalBuild(),
  createPort: () => port,
};
