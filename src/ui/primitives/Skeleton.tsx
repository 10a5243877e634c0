import { useEffect, useState } from 'react';
import { Animated, type DimensionValue, type StyleProp, type ViewStyle } from 'react-native';
import { useIsForeground } from '../hooks/useIsForeground';
import { useReduceMotion } from '../hooks/useReduceMotion';
import { components, useTheme } from '../theme';

interface SkeletonProps {
  width?: DimensionValue;
  height?: DimensionValue;
  radius?: number;
  style?: StyleProp<ViewStyle>;
}

/** A placeholder for content that is loading. It pulses only while the app is visible, and not with reduced motion. */
export function Skeleton({ width, height, radius = components.skeleton.radius, style }: SkeletonProps) {
  const { colors } = useTheme();
  const [shine] = useState(() => new Animated.Value(0));
  const foreground = useIsForeground();
  const pulsing = useReduceMotion() === false && foreground;

  useEffect(() => {
    if (!pulsing) return;
    const fade = (toValue: number) =>
      Animated.timing(shine, {
        toValue,
        duration: components.skeleton.shimmer / 2,
        useNativeDriver: false,
        // In browsers, lists wait for interactions to end before they render further rows.
        isInteraction: false,
      });
    const pulse = Animated.loop(Animated.sequence([fade(1), fade(0)]));
    pulse.start();
    return () => pulse.stop();
  }, [pulsing, shine]);

  const backgroundColor = shine.interpolate({
    inputRange: [0, 1],
    outputRange: [colors['skeleton.base'], colors['skeleton.shine']],
  });
  return (
    <Animated.View aria-hidden style={[{ width, height, borderRadius: radius, backgroundColor }, style]} />
  );
}
