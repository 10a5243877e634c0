import { services } from '@/core/services';
import { isNewTap } from './newTaps';
import { decodePushPayload, destinationFor } from './pushPayload';

/**
 * Returns the page to open first, if the user has started the app by tapping a notification. Otherwise returns null.
 */
export async function takeTappedRoute(): Promise<string | null> {
  const port = services().platform.push.createPort();
  const tapped = port.getLastResponsePayload();
  const payload = tapped ? decodePushPayload(tapped) : null;
  if (!payload) return null;
  port.clearLastResponse();
  return (await isNewTap(payload.notificationId)) ? (destinationFor(payload) as string) : null;
}
