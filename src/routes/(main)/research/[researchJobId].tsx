import { ResearchJobScreen } from '@/features/chat/ResearchJobScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function ResearchJobRoute() {
  return <ResearchJobScreen researchJobId={useRouteParam('researchJobId')} />;
}
