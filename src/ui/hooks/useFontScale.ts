import { useWindowDimensions } from 'react-native';

/** The user's text size as a factor; 1 when the system does not report it. */
export function useFontScale(): number {
  const { fontScale } = useWindowDimensions();
  return Number.isFinite(fontScale) && fontScale > 0 ? fontScale : 1;
}
