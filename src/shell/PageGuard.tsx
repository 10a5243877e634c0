import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';
import { DoubleTapGuard } from '@/ui/press/DoubleTapGuard';

/** A page needs the guard when it opens, and when the page over it closes. */
export function PageGuard() {
  const isFocused = useIsFocused();
  const [isReturn, setIsReturn] = useState(false);
  useEffect(() => {
    if (isFocused) return () => setIsReturn(true);
  }, [isFocused]);
  return isFocused ? <DoubleTapGuard isReturn={isReturn} /> : null;
}
