import { useEffect } from 'react';
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { useIsForeground, useReduceMotion } from '@/ui/hooks';
import { components } from '@/ui/theme';

const SIZE = components.tabBar.playingDot;

/** Pulses while the user can see it and has not asked for less motion. */
export function PlayingDot({ color }: { color: string }) {
  const scale = useSharedValue(1);
  const isForeground = useIsForeground();
  const pulses = useReduceMotion() === false && isForeground;
  useEffect(() => {
    if (!pulses) return;
    scale.value = withRepeat(withTiming(1.5, { duration: 600 }), -1, true);
    return () => {
      cancelAnimation(scale);
      scale.value = 1;
    };
  }, [pulses, scale]);
  const pulse = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  return (
    <Animated.View
      aria-hidden
      style={[{ width: SIZE, height: SIZE, borderRadius: SIZE / 2, backgroundColor: color }, pulse]}
    />
  );
}
