import { bootstrapApp, whenInstallIdIsKnown } from '@/core/bootstrap';
import { tryGetBuildConfig } from '@/core/config/buildConfig';
import { clearLeftovers } from '@/core/files/downloadStorage';
import { services } from '@/core/services';
import { takeTappedPlace } from '@/features/push/tappedPlace';
import { preloadFeed } from '@/features/videos/feed/start/preloadFeed';
import { openingStore, setStartVideo, waitForStartVideo } from '@/features/videos/feed/start/startVideo';
import { isStartWithoutLink, startAt } from '@/shell/links/pageAddress';
import { restoreQueryCache } from './queryCache';

/** `ok` is false when the device's secure store has failed. */
type Start = Promise<{ ok: boolean }>;

/**
 * Ends once the device has said who is here and what was seen last: that is enough to draw a screen. What the server
 * says comes into it, or over it.
 */
async function start(): Start {
  const app = services();
  const restored = restoreQueryCache(app);
  const opensByItself = openingStore.getState().isAwaited;
  const tapped = opensByItself ? takeTappedPlace() : null;
  const identified = whenInstallIdIsKnown(app.session).then(() => ({ ok: true }));
  const result = await Promise.race([identified, bootstrapApp(app)]);
  await restored;
  const place = await tapped;
  if (place) startAt(place);
  // An app that may not start asks no host for a picture, and one that opens elsewhere leaves it the line.
  if (result.ok && opensByItself && !place) preloadFeed(app).catch(() => setStartVideo(null));
  else setStartVideo(null);
  requestIdleCallback(() => clearLeftovers());
  return result;
}

let begun: Start | null = null;

/** Lets the device and the server answer while the first screen is still being put together. */
export function beginStart(): void {
  if (!tryGetBuildConfig().ok) return;
  if (isStartWithoutLink()) waitForStartVideo();
  // The screens say what is wrong.
  takeStart().catch(() => setStartVideo(null));
}

/**
 * The one start of this app, or another try after one that has failed. In a browser, a step back to before a
 * reload puts the whole tree together anew; whoever is signed in must not begin anew with it.
 */
export function takeStart(): Start {
  if (begun) return begun;
  const taken = start();
  begun = taken;
  taken.then(({ ok }) => {
    if (!ok && begun === taken) begun = null;
  });
  return taken;
}
