import { NotesAskAiScreen } from '@/features/notes/askAi/NotesAskAiScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function NotesAskAiRoute() {
  return <NotesAskAiScreen bundleId={useRouteParam('bundleId')} />;
}
