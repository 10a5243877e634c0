import { AiScreen } from '@/shell/AiScreen';
import { goBack } from '@/shell/goBack';
import { Page } from '@/shell/Page';
import { ModelList } from './ModelList';

/** The server decides which model replies, so choosing one only closes the page. */
export const ModelPickerScreen = () => (
  <AiScreen title="选择模型" reason="登录后查看模型">
    <Page title="选择模型">
      <ModelList onPick={() => goBack()} />
    </Page>
  </AiScreen>
);
