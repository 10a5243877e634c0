import type { MessagingMessage } from '@/core/contract/records/messaging';
import { useFlag } from '@/core/services';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { useIsMounted } from '@/ui/hooks';
import { showToast } from '@/ui/toastStore';
import { type DraftOutcome, draftForward, draftReply } from './requestDraft';
import { type DraftTarget, useDraftedText } from './useDraftedText';

/** Requests drafts for the composer, one at a time. Ignores results after the page was closed. */
export function useDrafting(composer: DraftTarget) {
  const { take, ...drafted } = useDraftedText(composer);
  const hasAi = useFlag('ai_features');
  const hasReplies = useFlag('messaging_ai_drafts') && hasAi;
  const { pending, run } = useSingleAction();
  const isMounted = useIsMounted();

  const handleOutcome = (outcome: DraftOutcome, done?: string) => {
    if (!isMounted()) return;
    if ('draft' in outcome) take(outcome.draft);
    const message = 'draft' in outcome ? done : outcome.problem;
    if (message) showToast(message);
  };
  return {
    ...drafted,
    isDrafting: pending,
    /** Missing while the feature is off, like `draftForward`. */
    draftReply: hasReplies
      ? (newest: MessagingMessage) => run(async () => handleOutcome(await draftReply(newest, isMounted)))
      : undefined,
    draftForward: hasAi
      ? (message: MessagingMessage) =>
          run(async () => {
            showToast('正在生成转发草稿…');
            handleOutcome(await draftForward(message, isMounted), '转发草稿已回填，尚未发送');
          })
      : undefined,
  };
}

export type Drafting = ReturnType<typeof useDrafting>;
