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

/** Plays the phone's notification service: somebody taps a notification while the app runs. */
export const tapNotification = (page: Page, notification: Notification) =>
  page.evaluate((detail) => window.dispatchEvent(new CustomEvent('quillspire:push', { detail })), {
    event: 'tapped',
    payload: payloadOf(notification),
  });
