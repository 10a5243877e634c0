import { AiScreen } from '@/shell/AiScreen';
import { ResearchListBody } from './research/ResearchListBody';

const TITLE = '深度研究';

export const ResearchListScreen = () => (
  <AiScreen title={TITLE} reason="登录后使用深度研究">
    <ResearchListBody title={TITLE} />
  </AiScreen>
);
