import type { PageRef } from '@/core/content/pageRef';
import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function EngagementCommentsScreen(_props: { pageRef: PageRef | null }) {
  return <UnbuiltScreen title="评论" />;
}
