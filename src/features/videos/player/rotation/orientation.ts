/**
 * Keeps the screen in portrait, because fullscreen rotates the video instead. Does nothing on devices that cannot lock
 * their orientation.
 */
export async function lockPortrait(): Promise<void> {
  try {
    const { lockAsync, OrientationLock } =
      require('expo-screen-orientation') as typeof import('expo-screen-orientation');
    await lockAsync(OrientationLock.PORTRAIT_UP);
  } catch {}
}
