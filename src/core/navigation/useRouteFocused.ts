import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';

/** Whether the calling screen is focused. False until its first focus event. */
export function useRouteFocused(): boolean {
  const [focused, setFocused] = useState(false);
  useFocusEffect(
    useCallback(() => {
      setFocused(true);
      return () => setFocused(false);
    }, []),
  );
  return focused;
}
