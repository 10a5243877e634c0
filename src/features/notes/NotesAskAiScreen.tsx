import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function NotesAskAiScreen(_props: { bundleId: string }) {
  return <UnbuiltScreen title="询问 AI" />;
}
