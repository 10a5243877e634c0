import { AiScreen } from '@/shell/AiScreen';
import { goBack } from '@/shell/goBack';
import { Page } from '@/shell/Page';
import { ModelList } from './ModelList';

/** Which model answers is decided by the server, so a choice only leads back. */
export const ModelPickerScreen = () => (
  <AiScreen title="选择模型" reason="登录后查看模型">
    <Page title="选择模型">
      <ModelList onPick={() => goBack()} />
    </Page>
  </AiScreen>
);
