import { BackHandler } from 'react-native';

/** The newest handler is asked first; true consumes the press. Returns the function that removes the handler. */
export function registerAndroidBackHandler(handler: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => subscription.remove();
}
