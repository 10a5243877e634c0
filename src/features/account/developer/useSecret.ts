import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { AppState } from 'react-native';

/** A secret on the screen. It is discarded when the screen loses the focus or the app goes to the background. */
export function useSecret() {
  const [secret, setSecret] = useState<string | null>(null);
  const hide = useCallback(() => setSecret(null), []);
  useFocusEffect(useCallback(() => hide, [hide]));
  useEffect(() => {
    const subscription = AppState.addEventListener('change', (state) => {
      if (state !== 'active') hide();
    });
    return () => subscription.remove();
  }, [hide]);
  return { secret, show: setSecret, hide };
}
