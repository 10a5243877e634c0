import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function DraftChatScreen() {
  return <UnbuiltScreen title="私信" />;
}
