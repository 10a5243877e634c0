import { AiScreen } from '@/shell/AiScreen';
import { ResearchJobBody } from './research/ResearchJobBody';

const TITLE = '深度研究';

export const ResearchJobScreen = ({ researchJobId }: { researchJobId: string }) => (
  <AiScreen title={TITLE} reason="登录后查看研究任务">
    <ResearchJobBody key={researchJobId} researchJobId={researchJobId} placeholderTitle={TITLE} />
  </AiScreen>
);
