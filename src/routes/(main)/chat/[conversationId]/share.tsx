import { ChatShareExportScreen } from '@/features/chat/ChatShareExportScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function ChatShareExportRoute() {
  return <ChatShareExportScreen conversationId={useRouteParam('conversationId')} />;
}
