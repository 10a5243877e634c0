import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ChatConversationScreen(_props: { conversationId: string }) {
  return <UnbuiltScreen title="AI 对话" />;
}
