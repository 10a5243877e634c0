import { callServer } from '@/core/callServer';
import type { NotesContextBundle } from '@/core/contract/records/noteQuestions';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { Surface, Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { spacing } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';

interface RedactionReviewProps {
  bundle: NotesContextBundle;
  /** Returns the refetched bundle, or the cached one when the server cannot be reached. */
  refetch: () => Promise<NotesContextBundle | undefined>;
}

/** Asks the user to confirm the redacted text. Private messages are sent to the assistant only after that. */
export function RedactionReview({ bundle: { bundleId, bundleVersion }, refetch }: RedactionReviewProps) {
  const { pending, run } = useSingleAction();

  async function confirm() {
    const hasFailed = await callServer('acknowledgeNotesContextBundleRedaction', {
      params: { bundleId },
      body: { expectedBundleVersion: bundleVersion },
    }).then(
      () => false,
      () => true,
    );
    // Refetch also after an error: the notes may have changed, or only the response was lost.
    const current = await refetch();
    if (hasFailed && current?.requiresReview !== false) showToast('确认失败，请重试');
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
