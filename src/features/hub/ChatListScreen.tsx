import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ChatListScreen(_props: { focused?: boolean }) {
  return <UnbuiltScreen title="消息" />;
}
