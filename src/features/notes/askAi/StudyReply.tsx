import { useStore } from 'zustand';
import { isInProgress, replyTextOf } from '@/core/streams/chatSend';
import { SafeMarkdown } from '@/features/chat/markdown/SafeMarkdown';
import { Note, TextLink } from '@/ui/form';
import { Surface, Text } from '@/ui/primitives';
import { copyText } from '@/ui/settings/copyText';
import { spacing } from '@/ui/theme';
import { mayBeAnswered, type StudyConversation } from './createStudyConversation';
import { studyStatus } from './studyStatus';

interface StudyReplyProps {
  study: StudyConversation;
  /** The bundle was refetched after the reply had ended. */
  isChecked: boolean;
}

/** The latest question, its reply, and how it ended. */
export function StudyReply({ study, isChecked }: StudyReplyProps) {
  const state = useStore(study.store);
  const { pendingText, status, stream } = state;
  if (pendingText === null) return null;
  const reply = replyTextOf(state);
  const isFragment = reply !== '' && (status === 'error' || status === 'uncertain');
  const ending = studyStatus(state, isChecked);
  const warnings = [
    isFragment && '以上是未完成片段，不作为完整回答。',
    stream.refusal?.refusalText ?? stream.errorText,
    status !== 'done' && ending,
  ].filter((line): line is string => !!line);

  return (
    <>
      <Text tone="secondary" selectable>{`你：${pendingText}`}</Text>
      {reply ? <SafeMarkdown markdown={reply} selectable /> : null}
      {isInProgress(state) && !reply ? <Note>正在思考…</Note> : null}
      {status === 'done' ? <Note>{ending}</Note> : null}
      {reply && !isInProgress(state) ? <TextLink label="复制" onPress={() => copyText(reply)} /> : null}
      {warnings.length > 0 ? (
        <Surface
          level="surface3.attention"
          radius="card"
          accessibilityLiveRegion="polite"
          style={{ gap: spacing[2], padding: spacing[3] }}
        >
          {warnings.map((line) => (
            <Text key={line} inLiveRegion role="caption">
              {line}
            </Text>
          ))}
          {mayBeAnswered(state) ? <TextLink label="用同一发送标识重试" onPress={study.replay} /> : null}
        </Surface>
      ) : null}
    </>
  );
}
