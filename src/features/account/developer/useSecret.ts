import { useCallback, useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { useFocusedEffect } from '@/core/navigation';

/** A secret on the screen. It is discarded when the screen loses the focus or the app goes to the background. */
export function useSecret() {
  const [secret, setSecret] = useState<string | null>(null);
  const hide = useCallback(() => setSecret(null), []);
  useFocusedEffect(() => hide);
  useEffect(() => {
    const subscription = AppState.addEventListener('change', (state) => {
      if (state !== 'active') hide();
    });
    return () => subscription.remove();
  }, [hide]);
  return { secret, show: setSecret, hide };
}
