import { View } from 'react-native';
import { isBlank } from '@/core/contract/typedText';
import { ConversationComposerChrome } from '@/shell/conversation';
import { MessageField, SendButton, UncertaintyNotice, UnsentTexts } from '@/ui/form';
import { spacing } from '@/ui/theme';
import { supportFields } from '../support/supportFields';
import { describeReplyError, replies } from './replies';

interface ReplyComposerProps {
  threadId: string;
  reply: ReturnType<typeof replies.useField>;
  /** The ticket accepts no replies. The user can still copy the text that was typed. */
  isClosed: boolean;
}

/** The field for replies to a ticket, with undelivered replies above it. */
export function ReplyComposer({ threadId, reply, isClosed }: ReplyComposerProps) {
  const { sent, error } = reply;
  const text = reply.draft?.text ?? '';
  const undelivered = sent.filter(({ status }) => status === 'failed');
  const isUncertain = sent.some(({ status, isSending }) => status === 'sending' && !isSending);

  function notice(): string | null {
    if (isClosed) return '这个工单已关闭回复';
    if (error) return describeReplyError(error);
    return isUncertain ? '发送结果不确定，请刷新确认后再重试' : null;
  }

  return (
    <ConversationComposerChrome>
      <UnsentTexts
        field={{ ...reply, sent: undelivered, retry: isClosed ? undefined : reply.retry }}
        show={(message) => message.text}
        explain={({ error }) => describeReplyError(error)}
      />
      <UncertaintyNotice>{notice()}</UncertaintyNotice>
      <View style={{ flexDirection: 'row', alignItems: 'flex-end', gap: spacing[2] }}>
        <MessageField
          label="回复工单"
          placeholder="回复…"
          value={text}
          onChangeText={(next) => supportFields.write(threadId, next ? { subject: '', text: next } : null)}
        />
        <SendButton disabled={isClosed || isBlank(text)} onPress={() => replies.send(threadId)} />
      </View>
    </ConversationComposerChrome>
  );
}
