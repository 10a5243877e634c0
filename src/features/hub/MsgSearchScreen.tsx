import { Page } from '@/shell/Page';
import { RequireSession } from '@/shell/session/RequireSession';
import { MessageSearch } from './search/MessageSearch';

export function MsgSearchScreen() {
  return (
    <Page title="搜索">
      <RequireSession reason="登录后查看你的私信与通知">
        <MessageSearch />
      </RequireSession>
    </Page>
  );
}
