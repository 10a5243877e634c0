import { Surface, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';
import { type TranscriptionNote, transcriptCard } from '../transcription/transcriptionRules';

const TITLE = '语音转写';

interface VoiceTranscriptProps {
  attachmentId: string;
  transcript?: string;
  note?: TranscriptionNote;
}

export function VoiceTranscript({ attachmentId, transcript, note }: VoiceTranscriptProps) {
  const card = transcriptCard(transcript, note);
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
