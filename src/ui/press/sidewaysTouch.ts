import type { ViewStyle } from 'react-native';

/**
 * For the content of what scrolls sideways, and may do so still to these sides. A browser has to know before the
 * touch which ways are its own, and takes a swipe beyond an end for a step back. Phones do not know the style.
 */
export function sidewaysTouch(left: boolean, right: boolean): ViewStyle {
  const ways = left && right ? 'pan-x' : left ? 'pan-left' : right ? 'pan-right' : '';
  return { touchAction: `${ways} pan-y` } as ViewStyle;
}
