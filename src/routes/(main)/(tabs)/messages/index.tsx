import { useRouteFocused } from '@/core/navigation';
import { ChatListScreen } from '@/features/hub/ChatListScreen';

export default function ChatListRoute() {
  return <ChatListScreen focused={useRouteFocused()} />;
}
