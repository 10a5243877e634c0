import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function MsgConversationScreen(_props: { conversationRef: string; focused?: boolean }) {
  return <UnbuiltScreen title="私信" />;
}
