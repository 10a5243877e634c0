import { createContext, use } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/** True where something already stands between a screen and the lower edge of the phone, like the tab bar. */
export const CoveredBelow = createContext(false);

/** What the lower end of a screen must leave free for the phone's own bar. */
export function useInsetBelow(): number {
  const { bottom } = useSafeAreaInsets();
  return use(CoveredBelow) ? 0 : bottom;
}
