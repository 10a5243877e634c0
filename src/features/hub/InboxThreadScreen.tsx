import { useRouteFocused } from '@/core/navigation';
import { RequireSession } from '@/shell/session/RequireSession';
import { InboxThreadPage } from './inbox/InboxThreadPage';

/** One thread of the platform's: a notice, a letter or a ticket. */
export function InboxThreadScreen({ threadId }: { threadId: string }) {
  const focused = useRouteFocused();
  return (
    <RequireSession title="通知" reason="登录后查看你的私信与通知">
      <InboxThreadPage key={threadId} threadId={threadId} focused={focused} />
    </RequireSession>
  );
}
