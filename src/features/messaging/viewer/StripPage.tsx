import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

/** The pages side by side. */
export interface Strip {
  /** Which of them is in sight; a fraction between two. */
  place: SharedValue<number>;
  width: SharedValue<number>;
}

interface StripPageProps {
  strip: Strip;
  slot: number;
  children: ReactNode;
}

/** One page of the strip. Only what is on it takes touches. */
export function StripPage({ strip: { place, width }, slot, children }: StripPageProps) {
  const moved = useAnimatedStyle(() => ({ transform: [{ translateX: (slot - place.get()) * width.get() }] }));
  return (
    <Animated.View pointerEvents="box-none" style={[styles.page, moved]}>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  page: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
