import { services } from '@/core/services';
import { isNewTap } from './newTaps';
import { decodePushPayload, destinationFor } from './pushPayload';

/**
 * Returns the page of the notification that has started the app, or null. The app opens it at once; the back button
 * leads to its tab, as after a link.
 */
export async function takeTappedPlace(): Promise<string | null> {
  const port = services().platform.push.createPort();
  const tapped = port.getLastResponsePayload();
  const payload = tapped ? decodePushPayload(tapped) : null;
  if (!payload) return null;
  port.clearLastResponse();
  return (await isNewTap(payload.notificationId)) ? (destinationFor(payload) as string) : null;
}
