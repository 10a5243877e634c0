import { BackHandler } from 'react-native';

/**
 * The newest handler is called first. If it returns true, the others are not called. Returns a function that removes
 * the handler.
 */
export function registerAndroidBackHandler(handler: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => subscription.remove();
}
