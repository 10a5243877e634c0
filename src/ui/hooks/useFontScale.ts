import { createContext, use } from 'react';
import { Dimensions } from 'react-native';

/** The root component provides it, because a subscription in each text would slow down long texts. */
export const FontScaleContext = createContext<number | undefined>(undefined);

/** The user's text size as a factor; 1 when the system does not report it. */
export function useFontScale(): number {
  const fontScale = use(FontScaleContext) ?? Dimensions.get('window').fontScale;
  return Number.isFinite(fontScale) && fontScale > 0 ? fontScale : 1;
}
