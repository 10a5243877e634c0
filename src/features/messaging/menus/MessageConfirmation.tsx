import { callServer } from '@/core/callServer';
import type { MessagingMessage } from '@/core/contract/records/messaging';
import type { WithIdempotencyKey } from '@/core/operations/createIdempotencyKeys';
import { useIsMounted } from '@/ui/hooks';
import { ConfirmDialog } from '@/ui/sheets/ConfirmDialog';
import { showToast } from '@/ui/toastStore';
import { type MessageChange, withoutMessage } from '../conversation/messageChange';

const QUESTIONS = {
  hide: {
    title: '仅对我隐藏',
    body: '隐藏后这条消息只在你这里不再显示，对方仍然看得到，也不会通知对方。',
    confirmLabel: '隐藏',
  },
  report: {
    title: '举报这条消息',
    body: '举报后这条消息会提交人工审核，提交后无法撤回。',
    confirmLabel: '举报',
  },
};

export type MessageQuestion = keyof typeof QUESTIONS;

interface MessageConfirmationProps {
  question: MessageQuestion;
  message: MessagingMessage;
  isRunning: boolean;
  /** Resolves when the action has ended, also after an error. */
  runAction: (action: (withKey: WithIdempotencyKey) => Promise<unknown>) => Promise<void>;
  onChanged: (change: MessageChange) => void;
  onClose: () => void;
}

/** Asks before a message is hidden or reported, and then does it. */
export function MessageConfirmation({
  question,
  message: { id, conversationRef },
  isRunning,
  runAction,
  onChanged,
  onClose,
}: MessageConfirmationProps) {
  const isMounted = useIsMounted();
  async function hide() {
    await callServer('hideMessagingMessageForCaller', { params: { conversationRef, messageId: id } });
    onChanged(withoutMessage(id));
  }
  async function report(withKey: WithIdempotencyKey) {
    const body = { messageId: id, reason: 'other' } as const;
    await withKey(body, (key) =>
      callServer('reportPeerMessagingMessage', { params: { conversationRef }, body, key }),
    );
    showToast('举报已提交，我们会尽快查看');
  }
  return (
    <ConfirmDialog
      visible
      {...QUESTIONS[question]}
      confirmDisabled={isRunning}
      onCancel={onClose}
      onConfirm={async () => {
        await runAction(question === 'hide' ? hide : report);
        if (isMounted()) onClose();
      }}
    />
  );
}
