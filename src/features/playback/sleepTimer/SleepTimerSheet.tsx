import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MODAL_EDGE_TO_EDGE } from '@/features/zen/presentation';
import { useKeyboardOverlap } from '@/ui/hooks';
import { Scrim, SheetSurface, Text } from '@/ui/primitives';
import { OverlayModal } from '@/ui/sheets/OverlayModal';
import { motion, useTheme } from '@/ui/theme';
import { SleepTimerPicker } from './SleepTimerPicker';

const SLIDE = { duration: motion.sheet, easing: Easing.out(Easing.cubic) };

interface SleepTimerSheetProps {
  visible: boolean;
  onArmed: () => void;
  onClose: () => void;
}

export function SleepTimerSheet({ visible, onArmed, onClose }: SleepTimerSheetProps) {
  if (!visible) return null;
  return (
    <OverlayModal
      {...MODAL_EDGE_TO_EDGE}
      testID="zen-sleep-timer-sheet"
      accessibilityLabel="睡眠定时"
      transparent
      onRequestClose={onClose}
    >
      <Content onArmed={onArmed} onClose={onClose} />
    </OverlayModal>
  );
}

/** The sheet slides in while the screen behind it dims; the window itself would take the scrim's edge along. */
function Content({ onArmed, onClose }: Omit<SleepTimerSheetProps, 'visible'>) {
  const { spacing } = useTheme();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardOverlap();
  const openness = useSharedValue(0);
  useEffect(() => {
    openness.set(withTiming(1, SLIDE));
  }, [openness]);
  const dimming = useAnimatedStyle(() => ({ opacity: openness.get() }));
  const sliding = useAnimatedStyle(() => ({
    transform: [{ translateY: `${100 * (1 - openness.get())}%` }],
  }));
  return (
    <View ref={keyboard.attach} style={[styles.screen, { paddingBottom: keyboard.overlap }]}>
      <Animated.View style={[StyleSheet.absoluteFill, dimming]}>
        <Scrim accessibilityLabel="关闭睡眠定时" onPress={onClose} />
      </Animated.View>
      <Animated.View style={sliding}>
        <SheetSurface
          style={{
            gap: spacing[2],
            padding: spacing[4],
            paddingBottom: spacing[4] + (keyboard.overlap > 0 ? 0 : insets.bottom),
          }}
        >
          <Text role="headline" accessibilityRole="header">
            睡眠定时
          </Text>
          <SleepTimerPicker variant="rows" onArmed={onArmed} />
        </SheetSurface>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, justifyContent: 'flex-end' } });
