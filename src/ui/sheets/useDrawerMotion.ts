import { useEffect, useLayoutEffect, useState } from 'react';
import { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { motion } from '@/ui/theme';
import { ignoreNextTapHere } from '../press/ignoredTaps';

/** Keeps a drawer out of view until its length is known. */
const FAR_AWAY = 10_000;
const SLIDE = { duration: motion.sheet, easing: Easing.out(Easing.cubic) };

interface DrawerMotionOptions {
  visible: boolean;
  onClose: () => void;
  /** The direction in which the drawer closes: to the right or down. */
  axis: 'x' | 'y';
}

/** Slides a drawer in and out of view, and lets the user drag it. */
export function useDrawerMotion({ visible, onClose, axis }: DrawerMotionOptions) {
  // A closed drawer stays mounted until it has slid out of view.
  const [isPresent, setIsPresent] = useState(visible);
  if (visible && !isPresent) setIsPresent(true);

  const length = useSharedValue(FAR_AWAY);
  /** 0 while the drawer is out of view, and 1 while it is fully open. */
  const openness = useSharedValue(0);
  /** A finger that moved a closing drawer would end its animation, and the drawer would never be removed. */
  const canBeMoved = useSharedValue(visible);

  useEffect(() => {
    if (!isPresent) return;
    canBeMoved.set(visible);
    openness.set(
      withTiming(visible ? 1 : 0, SLIDE, (finished) => {
        if (finished && !visible) scheduleOnRN(setIsPresent, false);
      }),
    );
  }, [visible, isPresent, openness, canBeMoved]);

  // A closing drawer takes no touches any more, so a second tap would press what is below it.
  useLayoutEffect(() => (visible ? ignoreNextTapHere : undefined), [visible]);

  const drawerStyle = useAnimatedStyle(() => {
    const distance = (1 - openness.get()) * length.get();
    return { transform: [axis === 'x' ? { translateX: distance } : { translateY: distance }] };
  });
  const scrimStyle = useAnimatedStyle(() => ({ opacity: openness.get() }));

  return {
    isPresent,
    /** The drawer is sliding out of view. From now on, all touches are for the page below. */
    isClosing: isPresent && !visible,
    openness,
    drawerStyle,
    scrimStyle,
    setLength: (points: number) => length.set(points),
    /** Moves the drawer with the finger. `points` is the distance from the start of the touch. */
    pull: (points: number) => {
      'worklet';
      if (canBeMoved.get()) openness.set(1 - Math.min(Math.max(points / length.get(), 0), 1));
    },
    letGo: (closes: boolean) => {
      'worklet';
      if (!canBeMoved.get()) return;
      // The animation starts at once, even while the JavaScript thread is busy.
      openness.set(withTiming(closes ? 0 : 1, SLIDE));
      if (closes) scheduleOnRN(onClose);
    },
  };
}
