import { useStore } from 'zustand';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { useBottomInset } from '@/ui/hooks';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { minHitTarget } from '@/ui/theme';
import { cancelWaitingQuestion, waitingQuestionStore } from './askAboutNotes';

/** Cancels a question that the user has to confirm on another device. Hidden while there is none. */
export function WaitingQuestionBar() {
  const isWaiting = useStore(waitingQuestionStore, ({ clientActionId }) => clientActionId !== null);
  const { pending, run } = useSingleAction();
  const inset = useBottomInset();
  if (!isWaiting) return null;
  return (
    <Surface level="surface3.attention" hairline="top" style={{ paddingBottom: inset }}>
      <Pressable44
        disabled={pending}
        onPress={() => run(cancelWaitingQuestion)}
        style={{ minHeight: minHitTarget, justifyContent: 'center' }}
      >
        <Text role="callout" tone={pending ? 'disabled' : 'danger'} align="center">
          取消待确认操作
        </Text>
      </Pressable44>
    </Surface>
  );
}
