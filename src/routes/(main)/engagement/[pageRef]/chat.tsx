import { decodePageRef } from '@/core/content/pageRef';
import { PageChatScreen } from '@/features/engagement/PageChatScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function PageChatRoute() {
  return <PageChatScreen pageRef={decodePageRef(useRouteParam('pageRef'))} />;
}
