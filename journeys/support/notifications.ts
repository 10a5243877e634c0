import type { Page } from '@playwright/test';

export interface Notification {
  notificationId?: string;
  type: string;
  routeKey: string;
  entityId: string;
}

/** What the server sends along. */
export const payloadOf = (notification: Notification) => ({
  version: 1,
  notificationId: 'n0',
  sentAt: '2026-12-25T01:00:00Z',
  ...notification,
});

/** Plays the phone's notification service: somebody taps a notification while the app runs, or still starts. */
export const tapNotification = (page: Page, notification: Notification) =>
  page.waitForFunction(
    (detail) => !dispatchEvent(new CustomEvent('quillspire:push', { cancelable: true, detail })),
    { event: 'tapped', payload: payloadOf(notification) },
  );
