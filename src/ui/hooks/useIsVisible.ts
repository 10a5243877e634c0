import { NavigationContext } from 'expo-router/react-navigation';
import { createContext, use, useCallback, useEffect, useRef } from 'react';

/** False in a sheet that is sliding away. */
export const SheetOpenContext = createContext(true);

/**
 * Returns a function that tells whether the user still sees the component, for code after an `await`: its page is not
 * covered by another one, and its sheet or menu is open.
 */
export function useIsVisible(): () => boolean {
  const isSheetOpen = use(SheetOpenContext);
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = isSheetOpen;
    return () => {
      isShown.current = false;
    };
  }, [isSheetOpen]);
  const page = use(NavigationContext);
  return useCallback(() => isShown.current && page?.isFocused() !== false, [page]);
}
