import type { NativePushPort, PlatformAdapters, PushPermission, Removable } from '../types';
import { isLocalBuild } from './isLocalBuild';

// No push service reaches the browser. Whoever develops or tests plays it, from the page's console or a journey:
//   dispatchEvent(new CustomEvent('quillspire:push', { detail: { event: 'received', payload: { … } } }))
// with the event "received" for a notification that arrives while the app is open, "tapped" for one that is pressed,
// or "token" (the payload is the text) for a new device token. A tap that opens the app is put under LAST_TAP in the
// session storage before the page loads.

const PUSH_EVENT = 'quillspire:push';
const LAST_TAP = 'quillspire.push.last-tap';
const TOKEN = 'quillspire.push.token';

interface PushEventDetail {
  event: 'received' | 'tapped' | 'token';
  payload: unknown;
}

function listen(event: PushEventDetail['event'], callback: (payload: unknown) => void): Removable {
  const listener = (told: CustomEvent<PushEventDetail>) => {
    if (told.detail.event !== event) return;
    // Whoever has told it learns that it was heard.
    told.preventDefault();
    callback(told.detail.payload);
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
