import { NotesDetailScreen } from '@/features/notes/detail/NotesDetailScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function NotesDetailRoute() {
  return <NotesDetailScreen noteId={useRouteParam('noteId')} />;
}
