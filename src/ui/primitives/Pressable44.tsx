import { type Insets, Pressable, type PressableProps, type ViewStyle } from 'react-native';
import { minHitTarget } from '../theme';

export interface Pressable44Props extends Omit<PressableProps, 'hitSlop'> {
  /** The edge of what is seen, when that is smaller than a finger needs. */
  visualSize?: number;
  /** Grows the touch box by these insets where the visible control has no one size. */
  hitSlop?: Insets;
}

/**
 * What enlarges the touch box without moving the neighbours: every point that padding or a minimum size adds,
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

/** The app's pressable: its touch box measures at least 48 by 48 while it takes only its visible size in the layout. */
export function Pressable44({ visualSize, hitSlop, style, ...rest }: Pressable44Props) {
  const box = touchBox(visualSize, hitSlop);
  return (
    <Pressable
      accessibilityRole="button"
      {...rest}
      style={(state) => [
        { opacity: state.pressed ? 0.6 : 1 },
        box,
        typeof style === 'function' ? style(state) : style,
      ]}
    />
  );
}
