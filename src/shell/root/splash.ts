import { hideAsync, preventAutoHideAsync, setOptions } from 'expo-splash-screen';

const ignore = () => {};

export function holdSplash() {
  // The first screen is black, and the splash screen is light. Without the fade, an iPhone would change between them
  // abruptly. Android fades by itself, but takes twice as long.
  setOptions({ fade: true, duration: 200 });
  preventAutoHideAsync().catch(ignore);
}
export const hideSplash = () => hideAsync().catch(ignore);
