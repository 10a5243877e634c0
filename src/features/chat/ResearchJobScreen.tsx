import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ResearchJobScreen(_props: { researchJobId: string }) {
  return <UnbuiltScreen title="深度研究" />;
}
