import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { AppState } from 'react-native';

/** A secret that is on the screen, and forgotten as soon as the person looks elsewhere. */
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
