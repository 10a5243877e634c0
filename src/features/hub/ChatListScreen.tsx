import { usePrincipal } from '@/core/services';
import { SessionPending } from '@/shell/session/SessionPending';
import { LoginCard } from './LoginCard';
import { ChatListPage } from './list/ChatListPage';

/** The messages tab: everything that wants attention, in one list. */
export function ChatListScreen({ focused = true }: { focused?: boolean }) {
  const userId = usePrincipal();
  if (userId === null) return <LoginCard />;
  if (userId === undefined) return <SessionPending />;
  return <ChatListPage key={userId} focused={focused} />;
}
