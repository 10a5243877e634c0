import { useEffect, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import { asPress } from '@/core/lastPress';
import { services } from '@/core/services';
import { ignoreNextTapHere } from '@/ui/press/ignoredTaps';
import { Icon, Surface, Text } from '@/ui/primitives';
import { PauseIcon, PlayIcon } from '@/ui/primitives/icons';
import { longPress } from '@/ui/primitives/longPress';
import { spacing, useTheme } from '@/ui/theme';
import { acquireAttachment } from './attachmentFiles';
import type { AttachmentProps } from './attachmentProps';
import { createVoicePlayer } from './createVoicePlayer';
import { SelectedMark } from './SelectedMark';
import { playingTime } from './texts';
import { VoiceTranscript } from './VoiceTranscript';

const FAILURES = { download: '下载失败，点按重试', playback: '无法播放，点按重试' };

export function AudioAttachment({ ref, attachment, mine, selected, onLongPress }: AttachmentProps) {
  const { colors } = useTheme();
  const [player] = useState(() =>
    createVoicePlayer({
      fetchFile: () => acquireAttachment(attachment),
      open: (uri) => services().messagingMedia.createAudioPlayback(uri),
    }),
  );
  useEffect(() => player.release, [player]);
  const { isBusy, playing, currentTimeSec, durationSec, failure } = useStore(player.store);

  const duration = durationSec > 0 ? playingTime(durationSec) : null;
  const spoken = failure ? FAILURES[failure] : `${duration ?? '时长读取中'}${playing ? '，播放中' : ''}`;
  return (
    <View
      testID={`voice-attachment-${attachment.id}`}
      style={{ alignItems: mine ? 'flex-end' : 'flex-start', gap: spacing[1] }}
    >
      <Pressable
        ref={ref}
        accessibilityRole="button"
        accessibilityLabel={`${selected ? '已选中，' : ''}${mine ? '我发送的' : '收到的'}语音消息，${spoken}`}
        accessibilityState={{ selected }}
        delayLongPress={400}
        onPress={asPress(() => {
          // The playback may start late, and the user may tap again meanwhile: ignore that tap.
          ignoreNextTapHere();
          player.toggle();
        })}
        {...longPress(onLongPress, '消息操作')}
      >
        <Surface
          level={mine ? 'surface3.cool' : 'surface'}
          radius="card"
          hairline="all"
          style={styles.bubble}
        >
          {isBusy ? (
            <ActivityIndicator color={colors['text.secondary']} />
          ) : (
            <Icon icon={playing ? PauseIcon : PlayIcon} tone={playing ? 'playing' : 'primary'} />
          )}
          {failure ? (
            <Text role="callout" tone="danger" style={styles.failure}>
              {FAILURES[failure]}
            </Text>
          ) : (
            <>
              <Text
                role="callout"
                tone={playing ? 'playing' : 'secondary'}
                // An ornament. On a small phone, larger letters would leave no room for the time.
                maxFontSizeMultiplier={1}
                style={styles.wave}
              >
                ▂▅▃▆▂▇
              </Text>
              <Text role="caption" tabular>
                {duration && currentTimeSec > 0 ? playingTime(currentTimeSec) : (duration ?? '语音')}
              </Text>
            </>
          )}
          {selected && <SelectedMark />}
        </Surface>
      </Pressable>
      <VoiceTranscript attachmentId={attachment.id} />
    </View>
  );
}

const styles = StyleSheet.create({
  bubble: {
    minHeight: 44,
    minWidth: 112,
    maxWidth: 260,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing[2],
    paddingHorizontal: spacing[3],
  },
  failure: { flexShrink: 1 },
  wave: { minWidth: 58 },
});
