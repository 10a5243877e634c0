import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function NotesDetailScreen(_props: { noteId: string }) {
  return <UnbuiltScreen title="摘录与笔记" />;
}
