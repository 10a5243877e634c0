import { useFocusEffect } from 'expo-router';
import { startTransition, useCallback, useState } from 'react';

/**
 * Whether the calling screen is focused. False until its first focus event. The screen is shown before this becomes true,
 * so that a press on a tab does not wait for the work that follows.
 */
export function useRouteFocused(): boolean {
  const [focused, setFocused] = useState(false);
  useFocusEffect(
    useCallback(() => {
      startTransition(() => setFocused(true));
      // Not in a transition, which would wait for the next screen: the video of this one would play on meanwhile.
      return () => setFocused(false);
    }, []),
  );
  return focused;
}
