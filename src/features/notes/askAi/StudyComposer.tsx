import { useStore } from 'zustand';
import type { NotesContextBundle } from '@/core/contract/records/noteQuestions';
import { useFlag } from '@/core/services';
import { isInProgress } from '@/core/streams/chatSend';
import { Surface, Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { spacing } from '@/ui/theme';
import type { StudyConversation } from './createStudyConversation';
import { QuestionField } from './QuestionField';
import { StudyReply } from './StudyReply';
import { useStudyQuestion, writeStudyQuestion } from './studyQuestion';

/** Tells why a bundle that is no longer a draft accepts no questions. */
export const closedReason = (status: string): string =>
  status === 'consumed' ? '这份上下文已经发送过' : '这份上下文已失效';

/** Why a bundle accepts no questions now, or null. */
function obstacleOf({ status, requiresReview, bundleReceipt }: NotesContextBundle): string | null {
  if (status !== 'draft') return `${closedReason(status)}，回到列表重新选择摘录。`;
  const isReviewed = requiresReview === false && bundleReceipt !== null;
  return isReviewed ? null : '请先完成脱敏确认，再发送给 AI。';
}

interface StudyComposerProps {
  bundle: NotesContextBundle;
  study: StudyConversation;
  /**
   * `bundle` was fetched after the latest reply had ended. An older copy cannot tell whether it still accepts
   * questions.
   */
  isChecked: boolean;
}

/**
 * A form for questions about a bundle. The latest question and its reply stay visible when the bundle accepts no more.
 */
export function StudyComposer({ bundle, study, isChecked }: StudyComposerProps) {
  const isEnabled = useFlag('study_conversation_send');
  const isBusy = useStore(study.store, isInProgress);
  const { bundleId, bundleReceipt } = bundle;
  const text = useStudyQuestion(bundleId);
  const obstacle = isEnabled ? obstacleOf(bundle) : '发送功能尚未开放，当前只能预览将要发送的上下文。';

  return (
    <Surface level="surface3.ai" radius="card" style={{ gap: spacing[3], padding: spacing.cardPadding }}>
      <Text role="headline" accessibilityRole="header">
        向这些摘录提问
      </Text>
      <StudyReply study={study} isChecked={isChecked} />
      {isBusy ? (
        <ActionButton variant="quiet" label="停止接收" onPress={study.stop} />
      ) : !isChecked ? null : bundleReceipt === null || obstacle ? (
        <Text role="caption" tone="secondary">
          {obstacle}
        </Text>
      ) : (
        <QuestionField
          text={text}
          onChangeText={(next) => writeStudyQuestion(bundleId, next)}
          onSend={(model) => study.send({ ...bundle, bundleReceipt, userText: text, model })}
        />
      )}
    </Surface>
  );
}
