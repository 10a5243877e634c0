import { ChatConversationScreen } from '@/features/chat/ChatConversationScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function ChatConversationRoute() {
  return <ChatConversationScreen conversationId={useRouteParam('conversationId')} />;
}
