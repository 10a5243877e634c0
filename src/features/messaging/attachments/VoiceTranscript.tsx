import { useEffect, useState } from 'react';
import { queryKeys } from '@/core/cache/queryKeys';
import { useUserQuery } from '@/core/serverQueries';
import { services, useFlag } from '@/core/services';
import { Surface, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';
import { isRunning, transcriptCard } from '../transcription/transcriptionRules';

const TITLE = '语音转写';
const POLL_MS = 5000;

/**
 * When the conversation is closed, removes the lookups that have found no transcript, so that the next visit repeats
 * them.
 */
export const useClearMissingTranscripts = (userId: string) =>
  useEffect(
    () => () =>
      services().queryClient.removeQueries({
        queryKey: queryKeys.userPrefix(userId, 'getLatestMessagingAudioTranscription'),
        predicate: ({ state }) => state.data === undefined,
      }),
    [userId],
  );

/** The text of a voice message, if it was transcribed. */
export function VoiceTranscript({ attachmentId }: { attachmentId: string }) {
  const isEnabled = useFlag('messaging_audio_transcription');
  const [seen, setSeen] = useState<'nothing' | 'work' | 'result'>('nothing');
  const { data } = useUserQuery('getLatestMessagingAudioTranscription', {
    params: { attachmentId },
    enabled: isEnabled,
    staleTime: Number.POSITIVE_INFINITY,
    // For a recording without a transcript, the request fails. Do not repeat it whenever the user scrolls back to the
    // recording.
    retryOnMount: false,
    refetchInterval: seen === 'work' ? POLL_MS : undefined,
  });
  const next = isRunning(data) ? 'work' : seen === 'work' ? 'result' : seen;
  if (next !== seen) setSeen(next);
  const card = transcriptCard(data, next === 'result');
  if (!card) return null;
  return (
    <Surface
      level="surface3.ai"
      radius="card"
      accessible
      accessibilityRole="text"
      accessibilityLabel={`${TITLE}：${card.body}，${card.micro}`}
      testID={`conversation-transcript-${attachmentId}`}
      style={{ padding: spacing[3] }}
    >
      <Text role="caption" tone="secondary">
        {TITLE}
      </Text>
      <Text>{card.body}</Text>
      <Text role="micro" tone="tertiary">
        {card.micro}
      </Text>
    </Surface>
  );
}
