import { hideAsync, preventAutoHideAsync, setOptions } from 'expo-splash-screen';
import { Platform } from 'react-native';

const ignore = () => {};

export function holdSplash() {
  // On Android 12 and 13, this would add the animation again that `plugins/android/withSystemSplash.ts` removes.
  const isRemovedBySystem = Platform.OS === 'android' && Platform.Version >= 31 && Platform.Version <= 33;
  // The first screen is black, and the splash screen is light. Without the fade, an iPhone would change between them
  // abruptly. Android fades by itself, but takes twice as long.
  if (!isRemovedBySystem) setOptions({ fade: true, duration: 200 });
  preventAutoHideAsync().catch(ignore);
}
export const hideSplash = () => hideAsync().catch(ignore);
