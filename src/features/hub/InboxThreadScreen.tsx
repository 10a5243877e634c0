import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function InboxThreadScreen(_props: { threadId: string }) {
  return <UnbuiltScreen title="平台消息" />;
}
