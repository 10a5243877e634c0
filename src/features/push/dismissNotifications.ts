import { services } from '@/core/services';
import { decodePushPayload, type PushPayload } from './pushPayload';

/** Takes notifications off the phone's own list when what they tell of has been read. */
export function dismissNotifications(isRead: (payload: PushPayload) => boolean): void {
  const port = services().platform.push.createPort();
  const isOver = (raw: unknown) => {
    const payload = decodePushPayload(raw);
    return payload !== null && isRead(payload);
  };
  // The first time loads the whole package for notifications, and often comes while the app still starts.
  requestIdleCallback(() => {
    port.dismiss(isOver).catch(() => {});
  });
}
