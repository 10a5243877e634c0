import { useFocusEffect } from 'expo-router';
import { startTransition, useCallback, useState } from 'react';

/**
 * Whether the calling screen is focused. False until its first focus event. The next screen is shown before this value
 * changes, so that a press on a tab does not wait for the work that the change causes on both screens.
 */
export function useRouteFocused(): boolean {
  const [focused, setFocused] = useState(false);
  useFocusEffect(
    useCallback(() => {
      startTransition(() => setFocused(true));
      return () => startTransition(() => setFocused(false));
    }, []),
  );
  return focused;
}
