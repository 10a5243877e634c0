import { useFlag } from '@/core/services';
import { Page } from '@/shell/Page';
import { RequireSession } from '@/shell/session/RequireSession';
import { MessageSearch } from './search/MessageSearch';

export function MsgSearchScreen() {
  const hasAssistant = useFlag('ai_features');
  return (
    <Page title="搜索">
      <RequireSession reason={`登录后查看你的${hasAssistant ? '助理对话、' : ''}私信与通知`}>
        <MessageSearch />
      </RequireSession>
    </Page>
  );
}
