import { useCallback, useEffect, useRef } from 'react';

/** Tells late answers whether the component that asked is still there. */
export function useIsScreenFocused(): () => boolean {
  const isHere = useRef(true);
  useEffect(() => {
    isHere.current = true;
    return () => {
      isHere.current = false;
    };
  }, []);
  return useCallback(() => isHere.current, []);
}
