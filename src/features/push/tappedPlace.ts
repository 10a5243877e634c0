import { services } from '@/core/services';
import { decodePushPayload, destinationFor } from './pushPayload';

/**
 * Where the notification leads whose tap has started the app; null for any other start. The app opens there at once, and
 * back leads from there to its tab, as after a link.
 */
export function takeTappedPlace(): string | null {
  const port = services().platform.push.createPort();
  const payload = decodePushPayload(port.getLastResponsePayload());
  if (!payload) return null;
  port.clearLastResponse();
  return destinationFor(payload) as string;
}
