import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ChatPublicShareScreen(_props: { shareId: string }) {
  return <UnbuiltScreen title="分享的对话" />;
}
