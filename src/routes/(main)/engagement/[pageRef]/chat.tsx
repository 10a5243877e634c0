import { decodePageRef } from '@/core/content/pageRef';
import { PageChatScreen } from '@/features/engagement/PageChatScreen';
import { SheetRoute } from '@/shell/SheetRoute';
import { useRouteParam } from '@/shell/useRouteParam';

export default function PageChatRoute() {
  return (
    <SheetRoute height={0.6}>
      <PageChatScreen pageRef={decodePageRef(useRouteParam('pageRef'))} />
    </SheetRoute>
  );
}
