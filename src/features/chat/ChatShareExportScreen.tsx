import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ChatShareExportScreen(_props: { conversationId: string }) {
  return <UnbuiltScreen title="分享对话" />;
}
