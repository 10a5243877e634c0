import type { Ref } from 'react';
import { type Insets, Pressable, type PressableProps, type View } from 'react-native';
import { answerFirst, HELD_LOOK } from '../press/answerFirst';
import { useOwnTaps } from '../press/useOwnTaps';
import { longPress, type WayOn } from './longPress';
import { spokenState } from './spokenState';
import { touchBox } from './touchBox';

export interface Pressable44Props extends Omit<PressableProps, 'hitSlop' | 'onLongPress'> {
  ref?: Ref<View>;
  onLongPress?: () => void;
  /** Names what a long press opens or selects, for those who cannot hold a finger there. */
  longPressLabel?: string;
  /** For the same people: the way to what a long press has brought up elsewhere on the page. */
  wayOn?: WayOn;
  /** The edge of what is seen, when that is smaller than a finger needs. */
  visualSize?: number;
  /** Grows the touch box by these insets where the visible control has no one size. */
  hitSlop?: Insets;
}

/** The app's pressable: a touch box of at least 48 by 48 that takes only its visible size in the layout. */
export function Pressable44({
  visualSize,
  hitSlop,
  onPress,
  onLongPress,
  longPressLabel,
  wayOn,
  style,
  ...rest
}: Pressable44Props) {
  const box = touchBox(visualSize, hitSlop);
  const press = useOwnTaps({ ...rest, onPress });
  return (
    <Pressable
      accessibilityRole="button"
      {...HELD_LOOK}
      {...longPress(onLongPress, longPressLabel, wayOn)}
      {...spokenState(rest)}
      {...rest}
      onPress={answerFirst(press)}
      style={(state) => [
        { opacity: state.pressed ? 0.6 : 1 },
        box,
        typeof style === 'function' ? style(state) : style,
      ]}
    />
  );
}
