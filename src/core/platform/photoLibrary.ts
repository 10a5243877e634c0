import { runningSystem } from './runningSystem';

const library = () => require('expo-media-library') as typeof import('expo-media-library');

/** From Android 11 on, every app may add pictures of its own. */
const ADDS_UNASKED = 30;

/** Asks the user where the system wants that. */
export async function mayAddPhotos(): Promise<boolean> {
  const { os, version } = runningSystem;
  if (os === 'android' && Number(version) >= ADDS_UNASKED) return true;
  return (await library().requestPermissionsAsync(true, ['photo'])).granted;
}

/** Copies a picture to the phone's photos, which go by the extension of its name. */
export async function addPhoto(uri: string): Promise<void> {
  await library().Asset.create(uri);
}
