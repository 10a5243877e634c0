import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';
import { DoubleTapGuard } from '@/ui/press/DoubleTapGuard';

/**
 * Ignores the second tap of a double tap on a page that has just opened, or that is visible again because the page over
 * it has closed.
 */
export function PageGuard() {
  const isFocused = useIsFocused();
  const [isReturn, setIsReturn] = useState(false);
  useEffect(() => {
    if (isFocused) return () => setIsReturn(true);
  }, [isFocused]);
  return isFocused ? <DoubleTapGuard isReturn={isReturn} /> : null;
}
