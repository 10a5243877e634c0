import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

/** The images, side by side as pages. */
export interface Strip {
  /** The index of the visible page; a fraction between two pages. */
  place: SharedValue<number>;
  width: SharedValue<number>;
}

interface StripPageProps {
  strip: Strip;
  slot: number;
  children: ReactNode;
}

/** A page of the strip. Only its content receives touches. */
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
