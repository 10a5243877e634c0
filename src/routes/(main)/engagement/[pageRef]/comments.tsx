import { decodePageRef } from '@/core/content/pageRef';
import { EngagementCommentsScreen } from '@/features/engagement/EngagementCommentsScreen';
import { SheetRoute } from '@/shell/SheetRoute';
import { useRouteParam } from '@/shell/useRouteParam';

export default function EngagementCommentsRoute() {
  return (
    <SheetRoute height={0.7}>
      <EngagementCommentsScreen pageRef={decodePageRef(useRouteParam('pageRef'))} />
    </SheetRoute>
  );
}
