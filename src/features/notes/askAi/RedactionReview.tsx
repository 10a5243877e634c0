import { callServer } from '@/core/callServer';
import type { NotesContextBundle } from '@/core/contract/records/noteQuestions';
import { useSingleAction } from '@/ui/form';
import { Surface, Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { spacing } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';

interface RedactionReviewProps {
  bundle: NotesContextBundle;
  /** Gives the bundle as it is now, if the server can be asked. */
  reread: () => Promise<NotesContextBundle | undefined>;
}

/** Private messages go to the assistant only when their owner has seen what is left out of them. */
export function RedactionReview({ bundle: { bundleId, bundleVersion }, reread }: RedactionReviewProps) {
  const { pending, run } = useSingleAction();

  async function confirm() {
    const isRefused = await callServer('acknowledgeNotesContextBundleRedaction', {
      params: { bundleId },
      body: { expectedBundleVersion: bundleVersion },
    }).then(
      () => false,
      () => true,
    );
    // Also when it has failed: the notes may be others by now, or only the answer was lost.
    const now = await reread();
    if (isRefused && now?.requiresReview !== false) showToast('确认失败，请重试');
  }
  return (
    <Surface
      level="surface3.attention"
      radius="card"
      style={{ gap: spacing[2], padding: spacing.cardPadding }}
    >
      <Text>内容包含私信，需要你再次确认</Text>
      <Text role="caption" tone="secondary">
        确认后才会把这些内容交给模型；脱敏版本变化时需要重新确认。
      </Text>
      <ActionButton label="确认并继续" disabled={pending} onPress={() => run(confirm)} />
    </Surface>
  );
}
