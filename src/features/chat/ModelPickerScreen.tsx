import { AiScreen } from '@/shell/AiScreen';
import { Page } from '@/shell/Page';
import { ModelList } from './ModelList';

export const ModelPickerScreen = () => (
  <AiScreen title="选择模型" reason="登录后可以查看模型">
    <Page title="选择模型">
      <ModelList />
    </Page>
  </AiScreen>
);
