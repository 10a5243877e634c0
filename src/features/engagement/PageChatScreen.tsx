import type { PageRef } from '@/core/content/pageRef';
import { useFlag } from '@/core/services';
import { FeatureUnavailable } from '@/shell/FeatureUnavailable';
import { SheetPage, SheetScope } from '@/shell/SheetPage';
import { EmptyState } from '@/ui/state';
import { PAGE_CHAT_SHEET, PageChat } from './chat/PageChat';

/** Questions to the assistant about a page, in a sheet over that page. */
export function PageChatScreen({ pageRef }: { pageRef: PageRef | null }) {
  const isOn = useFlag('ai_features');
  return (
    <SheetScope>
      {isOn && pageRef ? (
        <PageChat page={pageRef} />
      ) : (
        <SheetPage {...PAGE_CHAT_SHEET}>
          {isOn ? <EmptyState title="未找到，请核对 ID" /> : <FeatureUnavailable />}
        </SheetPage>
      )}
    </SheetScope>
  );
}
