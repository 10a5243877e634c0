import { useRouteFocused } from '@/core/navigation';
import { RequireSession } from '@/shell/session/RequireSession';
import { InboxThreadPage } from './inbox/InboxThreadPage';

/** A thread with the platform, such as a notice or a support ticket. */
export function InboxThreadScreen({ threadId }: { threadId: string }) {
  const focused = useRouteFocused();
  return (
    <RequireSession title="通知" reason="登录后查看你的私信与通知">
      <InboxThreadPage key={threadId} threadId={threadId} focused={focused} />
    </RequireSession>
  );
}
