import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import Animated, {
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Text } from '@/ui/primitives';
import { components, spacing, useTheme } from '@/ui/theme';

const { height, autoHideDelay } = components.imageMessage.pageIndicator;

interface PageCounterProps {
  label: string;
  isSearching: boolean;
  fadeMs: number;
}

/** Shows for a moment which image this is. Mount it again to show it again. */
export function PageCounter({ label, isSearching, fadeMs }: PageCounterProps) {
  const { colors } = useTheme();
  const { top } = useSafeAreaInsets();
  const opacity = useSharedValue(1);
  useEffect(() => {
    // Reduced motion would also skip the delay.
    const fade = withTiming(0, { duration: fadeMs, reduceMotion: ReduceMotion.Never });
    opacity.set(1);
    if (!isSearching) opacity.set(withDelay(autoHideDelay, fade, ReduceMotion.Never));
  }, [opacity, isSearching, fadeMs]);
  const fading = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return (
    <Animated.View
      testID="message-image-counter"
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[styles.pill, { top: top + spacing[2], backgroundColor: colors['caption.overlay'] }, fading]}
    >
      {isSearching ? <ActivityIndicator size="small" color={colors['caption.ink']} /> : null}
      <Text role="caption" tabular color={colors['caption.ink']}>
        {isSearching ? `${label} 正在加载更早的图片` : label}
      </Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  pill: {
    position: 'absolute',
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing[2],
    minHeight: height,
    paddingHorizontal: spacing[3],
    borderRadius: 999,
    pointerEvents: 'none',
  },
});
