import { createContext, use } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/** Set to true where something else, such as the tab bar, is between a screen and the lower edge of the phone. */
export const HasBottomBar = createContext(false);

/** The space that a screen has to leave free at its lower end for the phone's navigation bar. */
export function useBottomInset(): number {
  const { bottom } = useSafeAreaInsets();
  return use(HasBottomBar) ? 0 : bottom;
}
