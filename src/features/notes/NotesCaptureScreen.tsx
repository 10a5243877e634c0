import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function NotesCaptureScreen() {
  return <UnbuiltScreen title="摘录" />;
}
