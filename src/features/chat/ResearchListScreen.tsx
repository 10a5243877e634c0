import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ResearchListScreen() {
  return <UnbuiltScreen title="深度研究" />;
}
