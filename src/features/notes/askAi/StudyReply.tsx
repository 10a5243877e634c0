import { useStore } from 'zustand';
import { isUnderWay, sendAssembledText } from '@/core/streams/chatSend';
import { SafeMarkdown } from '@/features/chat/markdown/SafeMarkdown';
import { TextLink } from '@/ui/form';
import { Surface, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';
import { mayBeAnswered, type StudyConversation } from './createStudyConversation';
import { studyStatus } from './studyStatus';

interface StudyReplyProps {
  study: StudyConversation;
  /** The notes have been read again since it ended. */
  isChecked: boolean;
}

/** The latest question of this visit and what became of it. */
export function StudyReply({ study, isChecked }: StudyReplyProps) {
  const state = useStore(study.store);
  const { pendingText, status, stream } = state;
  if (pendingText === null) return null;
  const answer = sendAssembledText(state);
  const ending = studyStatus(state, isChecked);
  const objection = stream.refusal?.refusalText ?? stream.errorText;
  return (
    <>
      <Text selectable>{`你：${pendingText}`}</Text>
      {answer ? (
        <Surface level="surface" radius="card" style={{ gap: spacing[2], padding: spacing.cardPadding }}>
          <SafeMarkdown markdown={answer} />
          {status === 'error' || status === 'uncertain' ? (
            <Text role="caption" tone="warn">
              以上是未完成片段，不作为完整回答。
            </Text>
          ) : null}
        </Surface>
      ) : isUnderWay(state) ? (
        <Text role="caption" tone="secondary" accessibilityLiveRegion="polite">
          正在思考…
        </Text>
      ) : null}
      {objection ? <Text tone="warn">{objection}</Text> : null}
      {ending ? (
        <Text role="caption" tone={ending.tone} accessibilityLiveRegion="polite">
          {ending.text}
        </Text>
      ) : null}
      {mayBeAnswered(state) ? <TextLink label="用同一发送标识重试" onPress={study.replay} /> : null}
    </>
  );
}
