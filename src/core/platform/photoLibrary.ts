import { runningSystem } from './runningSystem';

const library = () => require('expo-media-library') as typeof import('expo-media-library');

/** Since Android 11, apps need no permission to add images. */
const ANDROID_11 = 30;

/** Asks the user only if the system requires it. */
export async function mayAddPhotos(): Promise<boolean> {
  const { os, version } = runningSystem;
  if (os === 'android' && Number(version) >= ANDROID_11) return true;
  return (await library().requestPermissionsAsync(true, ['photo'])).granted;
}

/** Copies an image to the phone's photos. The phone recognises its type by the file extension. */
export async function addPhoto(uri: string): Promise<void> {
  await library().Asset.create(uri);
}
