import { AiScreen } from '@/shell/AiScreen';
import { Page } from '@/shell/Page';
import { EmptyState } from '@/ui/state';
import { backToNotes } from '../backToNotes';
import { NotesAskAiBody } from './NotesAskAiBody';

const TITLE = '问 AI';
/** The bundle ID in the address while no notes are selected. */
const NO_BUNDLE = 'new';

export function NotesAskAiScreen({ bundleId }: { bundleId: string }) {
  return (
    <AiScreen title={TITLE} reason="登录后可以就自己的摘录提问">
      <Page title={TITLE} onBack={backToNotes}>
        {bundleId && bundleId !== NO_BUNDLE ? (
          <NotesAskAiBody key={bundleId} bundleId={bundleId} />
        ) : (
          <EmptyState title="请选择要一起提问的摘录" hint="在列表里长按多选，再点「问 AI」。" />
        )}
      </Page>
    </AiScreen>
  );
}
