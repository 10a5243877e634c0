import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ChatAttachmentsScreen(_props: { conversationId: string }) {
  return <UnbuiltScreen title="附件" />;
}
