import type { Page } from '@playwright/test';

export interface Notification {
  notificationId?: string;
  type: string;
  routeKey: string;
  entityId: string;
}

/** The data that the server sends with a notification. */
export const payloadOf = (notification: Notification) => ({
  version: 1,
  notificationId: 'n0',
  sentAt: '2026-12-25T01:00:00Z',
  ...notification,
});

/** Simulates a tap on a notification while the app is running or starting. */
export const tapNotification = (page: Page, notification: Notification) =>
  page.waitForFunction(
    (detail) => !dispatchEvent(new CustomEvent('quillspire:push', { cancelable: true, detail })),
    { event: 'tapped', payload: payloadOf(notification) },
  );
