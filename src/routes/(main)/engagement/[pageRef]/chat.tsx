import { decodePageRef } from '@/core/content/pageRef';
import { PageChatScreen } from '@/features/engagement/PageChatScreen';
import { SheetPage } from '@/shell/SheetPage';
import { useRouteParam } from '@/shell/useRouteParam';

export default function PageChatRoute() {
  return (
    <SheetPage title="询问 AI" share={0.6}>
      <PageChatScreen pageRef={decodePageRef(useRouteParam('pageRef'))} />
    </SheetPage>
  );
}
