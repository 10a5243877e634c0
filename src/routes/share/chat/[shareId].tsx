import { ChatPublicShareScreen } from '@/features/chat/ChatPublicShareScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function ChatPublicShareRoute() {
  return <ChatPublicShareScreen shareId={useRouteParam('shareId')} />;
}
