import { decodePageRef } from '@/core/content/pageRef';
import { EngagementCommentsScreen } from '@/features/engagement/comments/EngagementCommentsScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function EngagementCommentsRoute() {
  return <EngagementCommentsScreen pageRef={decodePageRef(useRouteParam('pageRef'))} />;
}
