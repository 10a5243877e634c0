import type { PageRef } from '@/core/content/pageRef';
import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function PageChatScreen(_props: { pageRef: PageRef | null }) {
  return <UnbuiltScreen title="询问 AI" />;
}
