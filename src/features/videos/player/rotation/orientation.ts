/**
 * Keeps the screen in portrait, because fullscreen rotates the video instead. A device that cannot lock its orientation
 * is ignored.
 */
export async function lockPortrait(): Promise<void> {
  try {
    const { lockAsync, OrientationLock } =
      require('expo-screen-orientation') as typeof import('expo-screen-orientation');
    await lockAsync(OrientationLock.PORTRAIT_UP);
  } catch {}
}
