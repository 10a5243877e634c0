/*
 * Shows the sleep timer picker in a sheet at the bottom of the screen, over a scrim. The parent
 * owns the visibility: the scrim and the system's close request only call onClose, and onArmed
 * goes straight to the picker.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { OverlayModal } from '@/shell/toasts/OverlayModal';
import { useKeyboardOverlap } from '@/ui/hooks';
import { Scrim, Surface, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import { MODAL_EDGE_TO_EDGE } from '../presentation';
import { SleepTimerPicker } from './SleepTimerPicker';

interface SleepTimerSheetProps {
  visible: boolean;
  onArmed: () => void;
  onClose: () => void;
}

export function SleepTimerSheet({ visible, onArmed, onClose }: SleepTimerSheetProps) {
  const { radius, spacing } = useTheme();
  const insets = useSafeAreaInsets();
  // The overlap lifts the sheet above the keyboard. While it is above 0, the bottom safe-area
  // inset is left out of the padding, or there would be a gap over the keyboard.
  const keyboard = useKeyboardOverlap();
  // This return has to stay below the hooks, which must run in the same order on each render. A
  // hidden sheet is unmounted, so the picker starts afresh at the next opening.
  if (!visible) return null;
  return (
    <OverlayModal
      {...MODAL_EDGE_TO_EDGE}
      testID="zen-sleep-timer-sheet"
      accessibilityLabel="睡眠定时"
      transparent
      animationType="slide"
      onRequestClose={onClose}
    >
      <View ref={keyboard.attach} style={[styles.screen, { paddingBottom: keyboard.overlap }]}>
        <Scrim accessibilityLabel="关闭睡眠定时" onPress={onClose} />
        <Surface
          level="elevated"
          elevated
          accessibilityViewIsModal
          style={{
            gap: spacing[2],
            paddingHorizontal: spacing[6],
            paddingTop: spacing[6],
            paddingBottom: spacing[4] + (keyboard.overlap > 0 ? 0 : insets.bottom),
            borderTopLeftRadius: radius.sheet,
            borderTopRightRadius: radius.sheet,
          }}
        >
          <Text role="headline" accessibilityRole="header">
            睡眠定时
          </Text>
          <SleepTimerPicker variant="rows" onArmed={onArmed} />
        </Surface>
      </View>
    </OverlayModal>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, justifyContent: 'flex-end' } });
