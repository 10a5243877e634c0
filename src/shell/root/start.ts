import { type BootstrapResult, bootstrapApp } from '@/core/bootstrap';
import { tryGetBuildConfig } from '@/core/config/buildConfig';
import { services } from '@/core/services';
import { warmFeed } from '@/features/videos/feed/warmFeed';
import { restoreQueryCache } from './queryCache';

async function start(): Promise<BootstrapResult> {
  const app = services();
  const restored = restoreQueryCache(app);
  restored.then(() => warmFeed(app)).catch(() => {});
  const result = await bootstrapApp(app);
  await restored;
  return result;
}

let begun: Promise<BootstrapResult> | null = null;

/** Lets the device and the server answer while the first screen is still being put together. */
export function beginStart(): void {
  if (tryGetBuildConfig().ok) begun = start();
}

/** The start that has begun, or a new one when that has been taken. */
export function takeStart(): Promise<BootstrapResult> {
  const taken = begun ?? start();
  begun = null;
  return taken;
}
