import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function NotesExportsScreen() {
  return <UnbuiltScreen title="导出" />;
}
