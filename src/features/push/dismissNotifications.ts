import { services } from '@/core/services';
import { decodePushPayload, type PushPayload } from './pushPayload';

/** Removes notifications from the device's notification list when the user has read their content in the app. */
export function dismissNotifications(isRead: (payload: PushPayload) => boolean): void {
  const port = services().platform.push.createPort();
  const isObsolete = (raw: unknown) => {
    const payload = decodePushPayload(raw);
    return payload !== null && isRead(payload);
  };
  // The first call loads the whole package for notifications, often while the app is still starting.
  requestIdleCallback(() => {
    port.dismiss(isObsolete).catch(() => {});
  });
}
