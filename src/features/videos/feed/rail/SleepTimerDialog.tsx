import { StyleSheet, View } from 'react-native';
import { useSafeAreaFrame } from 'react-native-safe-area-context';
import { SleepTimerPicker } from '@/features/playback/sleepTimer';
import { useKeyboardOverlap } from '@/ui/hooks';
import { Scrim, Surface } from '@/ui/primitives';
import { OverlayModal } from '@/ui/sheets/OverlayModal';
import { WindowTitle } from '@/ui/sheets/WindowTitle';
import { useTheme } from '@/ui/theme';
import { type ContentRotation, rotatedStageStyle } from '../../player/rotation/gravityRotation';

interface ContentProps {
  /** The rotation of the fullscreen video below. */
  rotation?: ContentRotation;
  onClose: () => void;
}

export function SleepTimerDialog({ visible, ...content }: ContentProps & { visible: boolean }) {
  return (
    <OverlayModal
      testID="video-sleep-timer-modal"
      accessibilityLabel="定时停止播放"
      visible={visible}
      transparent
      animationType="fade"
      onRequestClose={content.onClose}
    >
      <Content {...content} />
    </OverlayModal>
  );
}

/** The side of the rotated dialog at which the keyboard appears. The keyboard itself does not rotate. */
const KEYBOARD_SIDE = {
  none: 'paddingBottom',
  clockwise: 'paddingRight',
  'counter-clockwise': 'paddingLeft',
} as const;

function Content({ rotation = 'none', onClose }: ContentProps) {
  const { spacing } = useTheme();
  const { attach, overlap } = useKeyboardOverlap();
  const window = useSafeAreaFrame();
  return (
    <View ref={attach} style={styles.window}>
      <View
        style={[
          rotatedStageStyle({ container: window, window, rotation }),
          styles.screen,
          { padding: spacing[6], [KEYBOARD_SIDE[rotation]]: spacing[6] + overlap },
        ]}
      >
        <Scrim accessibilityLabel="关闭定时停止播放" onPress={onClose} />
        <Surface
          level="elevated"
          radius="sheet"
          elevated
          accessibilityViewIsModal
          onAccessibilityEscape={onClose}
          style={[styles.dialog, { gap: spacing[4], padding: spacing[6] }]}
        >
          <WindowTitle role="headline" align="center">
            定时停止播放
          </WindowTitle>
          <SleepTimerPicker variant="chips" onArmed={onClose} />
        </Surface>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1 },
  screen: { justifyContent: 'center', alignItems: 'center' },
  dialog: { width: '100%', maxWidth: 400 },
});
