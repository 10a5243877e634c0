import { services } from '@/core/services';
import { isNewTap } from './newTaps';
import { decodePushPayload, destinationFor } from './pushPayload';

/**
 * Where the notification leads whose tap has started the app; null for any other start. The app opens there at once, and
 * back leads from there to its tab, as after a link.
 */
export async function takeTappedPlace(): Promise<string | null> {
  const port = services().platform.push.createPort();
  const tapped = port.getLastResponsePayload();
  // Most starts need no more of it.
  const payload = tapped ? decodePushPayload(tapped) : null;
  if (!payload) return null;
  port.clearLastResponse();
  return (await isNewTap(payload.notificationId)) ? (destinationFor(payload) as string) : null;
}
