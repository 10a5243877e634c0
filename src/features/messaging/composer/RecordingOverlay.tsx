import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import { Icon, Surface, Text } from '@/ui/primitives';
import { MicrophoneIcon } from '@/ui/primitives/icons';
import { spacing, useTheme } from '@/ui/theme';
import type { VoiceNote } from './createVoiceNote';

/** Shows whether releasing the button will send or discard the recording. */
export function RecordingOverlay({ voiceNote }: { voiceNote: VoiceNote }) {
  const { colors } = useTheme();
  const { isRecording, elapsedMs, isCancelling } = useStore(voiceNote.store);
  if (!isRecording) return null;
  return (
    <View style={[StyleSheet.absoluteFill, styles.layer, { backgroundColor: colors['overlay.scrim'] }]}>
      <Surface level="elevated" radius="sheet" elevated style={styles.card}>
        <Icon icon={MicrophoneIcon} size={32} tone={isCancelling ? 'danger' : 'playing'} />
        <Text role="headline" tone={isCancelling ? 'danger' : 'primary'}>
          {isCancelling ? '松开取消' : '松开发送'}
        </Text>
        <Text role="caption" tone="secondary" tabular>
          {`${(elapsedMs / 1000).toFixed(1)}s · 上滑取消`}
        </Text>
      </Surface>
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { alignItems: 'center', justifyContent: 'center', pointerEvents: 'none', zIndex: 10 },
  card: { minWidth: 220, alignItems: 'center', gap: spacing[2], padding: spacing[5] },
});
