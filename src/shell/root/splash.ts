import { hideAsync, preventAutoHideAsync } from 'expo-splash-screen';

const ignore = () => {};

export const holdSplash = () => preventAutoHideAsync().catch(ignore);
export const hideSplash = () => hideAsync().catch(ignore);
