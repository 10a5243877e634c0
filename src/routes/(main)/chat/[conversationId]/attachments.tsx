import { ChatAttachmentsScreen } from '@/features/chat/ChatAttachmentsScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function ChatAttachmentsRoute() {
  return <ChatAttachmentsScreen conversationId={useRouteParam('conversationId')} />;
}
