import type { Insets, ViewStyle } from 'react-native';
import { minHitTarget } from './tokens';

/**
 * What enlarges a touch box without moving the neighbours: every point that padding or a minimum size adds,
 * a negative margin takes away again. A native hit slop would end at the parent's edge.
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
  const { top = 0, bottom = 0, left = 0, right = 0 } = hitSlop;
  return {
    paddingTop: top,
    paddingBottom: bottom,
    paddingLeft: left,
    paddingRight: right,
    marginTop: 0 - top,
    marginBottom: 0 - bottom,
    marginLeft: 0 - left,
    marginRight: 0 - right,
  };
}
