import { useWindowDimensions } from 'react-native';

/** How much the user has the system enlarge text; 1 when it does not say. */
export function useFontScale(): number {
  const { fontScale } = useWindowDimensions();
  return Number.isFinite(fontScale) && fontScale > 0 ? fontScale : 1;
}
