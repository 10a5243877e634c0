import { bootstrapApp, whenInstallIdIsKnown } from '@/core/bootstrap';
import { tryGetBuildConfig } from '@/core/config/buildConfig';
import { deleteOldDownloads } from '@/core/files/downloadStorage';
import { services } from '@/core/services';
import { takeTappedRoute } from '@/features/push/takeTappedRoute';
import { preloadFeed } from '@/features/videos/feed/start/preloadFeed';
import { setStartVideo, startVideoStore, waitForStartVideo } from '@/features/videos/feed/start/startVideo';
import { isStartWithoutLink, setStartRoute } from '@/shell/links/pageAddress';
import { restoreQueryCache } from './queryCache';

/** `ok` is false when the device's secure storage has failed. */
type Start = Promise<{ ok: boolean }>;

/**
 * Finishes as soon as the user's ID and the cached data have been read from the device, which is enough for the first
 * screen. Responses of the server are added to it later.
 */
async function start(): Start {
  const app = services();
  const restored = restoreQueryCache(app);
  const startsWithVideo = startVideoStore.getState().isAwaited;
  const tappedRoute = startsWithVideo ? takeTappedRoute() : null;
  const identified = whenInstallIdIsKnown(app.session).then(() => ({ ok: true }));
  const result = await Promise.race([identified, bootstrapApp(app)]);
  await restored;
  const route = await tappedRoute;
  if (route) setStartRoute(route);
  // No poster is loaded when the start has failed, or when another page opens first, which needs the connection itself.
  if (result.ok && startsWithVideo && !route) preloadFeed(app).catch(() => setStartVideo(null));
  else setStartVideo(null);
  requestIdleCallback(() => deleteOldDownloads());
  return result;
}

let runningStart: Start | null = null;

/** Sends the first requests to the device and the server while the first screen is still loading. */
export function startEarly(): void {
  if (!tryGetBuildConfig().ok) return;
  if (isStartWithoutLink()) waitForStartVideo();
  // The screens show the error.
  startOnce().catch(() => setStartVideo(null));
}

/**
 * Starts the app only once, unless the last start has failed. A browser may mount the whole app again, when the user
 * goes back to before a reload. The session must not start again then.
 */
export function startOnce(): Start {
  if (runningStart) return runningStart;
  const started = start();
  runningStart = started;
  started.then(({ ok }) => {
    if (!ok && runningStart === started) runningStart = null;
  });
  return started;
}
