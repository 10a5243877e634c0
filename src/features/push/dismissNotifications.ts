import { services } from '@/core/services';
import { decodePushPayload, type PushPayload } from './pushPayload';

/** Takes notifications off the phone's own list when what they tell of has been read. */
export function dismissNotifications(isRead: (payload: PushPayload) => boolean): void {
  const isOver = (raw: unknown) => {
    const payload = decodePushPayload(raw);
    return payload !== null && isRead(payload);
  };
  services()
    .platform.push.createPort()
    .dismiss(isOver)
    .catch(() => {});
}
