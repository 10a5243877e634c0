import type { ViewStyle } from 'react-native';

/**
 * For the content of a horizontal scroll view that can still scroll to these sides. Without it, a browser would take a
 * swipe beyond the end for "back". Phones ignore the style.
 */
export function horizontalTouchStyle(left: boolean, right: boolean): ViewStyle {
  const ways = left && right ? 'pan-x' : left ? 'pan-left' : right ? 'pan-right' : '';
  return { touchAction: `${ways} pan-y` } as ViewStyle;
}
