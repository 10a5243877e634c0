import type { Insets, ViewStyle } from 'react-native';
import { minHitTarget } from './tokens';

/**
 * Enlarges a touch area without moving its neighbours: negative margins balance the added padding or size. React
 * Native's own hit slop would end at the parent's edge.
 */
export function touchBox(visualSize?: number, hitSlop?: Insets): ViewStyle | undefined {
  if (visualSize !== undefined && (hitSlop || (visualSize !== 0 && visualSize < minHitTarget))) {
    return {
      minWidth: minHitTarget,
      minHeight: minHitTarget,
      alignItems: 'center',
      justifyContent: 'center',
      margin: Math.min(0, (visualSize - minHitTarget) / 2),
    };
  }
  if (!hitSlop) return undefined;
  const { top, bottom, left, right } = hitSlop;
  // The other sides keep the caller's own margin and padding.
  return {
    ...(top && { paddingTop: top, marginTop: -top }),
    ...(bottom && { paddingBottom: bottom, marginBottom: -bottom }),
    ...(left && { paddingLeft: left, marginLeft: -left }),
    ...(right && { paddingRight: right, marginRight: -right }),
  };
}
