import { StyleSheet, View } from 'react-native';
import { SleepTimerPicker } from '@/features/playback/sleepTimer';
import { useKeyboardOverlap } from '@/ui/hooks';
import { Scrim, Surface } from '@/ui/primitives';
import { OverlayModal } from '@/ui/sheets/OverlayModal';
import { WindowTitle } from '@/ui/sheets/WindowTitle';
import { useTheme } from '@/ui/theme';

interface SleepTimerDialogProps {
  visible: boolean;
  onClose: () => void;
}

export function SleepTimerDialog({ visible, onClose }: SleepTimerDialogProps) {
  return (
    <OverlayModal
      testID="video-sleep-timer-modal"
      accessibilityLabel="定时停止播放"
      visible={visible}
      transparent
      animationType="fade"
      onRequestClose={onClose}
    >
      <Content onClose={onClose} />
    </OverlayModal>
  );
}

function Content({ onClose }: Pick<SleepTimerDialogProps, 'onClose'>) {
  const { spacing } = useTheme();
  const { attach, overlap } = useKeyboardOverlap();
  return (
    <View ref={attach} style={[styles.screen, { padding: spacing[6], paddingBottom: spacing[6] + overlap }]}>
      <Scrim accessibilityLabel="关闭定时停止播放" onPress={onClose} />
      <Surface
        level="elevated"
        radius="sheet"
        elevated
        accessibilityViewIsModal
        style={[styles.dialog, { gap: spacing[4], padding: spacing[6] }]}
      >
        <WindowTitle role="headline" align="center">
          定时停止播放
        </WindowTitle>
        <SleepTimerPicker variant="chips" onArmed={onClose} />
      </Surface>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'center', alignItems: 'center' },
  dialog: { width: '100%', maxWidth: 400 },
});
