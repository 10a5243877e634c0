import type { MessagingMessage } from '@/core/contract/records/messaging';
import { useFlag } from '@/core/services';
import { useSingleAction } from '@/ui/form';
import { useIsScreenFocused } from '@/ui/hooks';
import { showToast } from '@/ui/toastStore';
import { type DraftOutcome, draftForward, draftReply } from './requestDraft';

/**
 * Has the assistant write for the composer, one draft at a time. What comes when the page is gone is told to
 * nobody.
 */
export function useDrafting(onDraft: (draft: string) => void) {
  const hasAi = useFlag('ai_features');
  const hasReplies = useFlag('messaging_ai_drafts') && hasAi;
  const { pending, run } = useSingleAction();
  const isHere = useIsScreenFocused();

  const take = (outcome: DraftOutcome, done?: string) => {
    if (!isHere()) return;
    if ('draft' in outcome) onDraft(outcome.draft);
    const words = 'draft' in outcome ? done : outcome.problem;
    if (words) showToast(words);
  };
  return {
    isDrafting: pending,
    /** Missing while the feature is off, like the next one. */
    draftReply: hasReplies
      ? (newest: MessagingMessage) => run(async () => take(await draftReply(newest)))
      : undefined,
    draftForward: hasAi
      ? (message: MessagingMessage) =>
          run(async () => {
            showToast('正在生成转发草稿…');
            take(await draftForward(message), '转发草稿已回填，尚未发送');
          })
      : undefined,
  };
}
