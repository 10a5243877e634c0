import { useFlag } from '@/core/services';
import { FailClosedScreen } from '@/shell/FailClosedScreen';
import { RequireSession } from '@/shell/session/RequireSession';
import { DraftChat } from './firstMessage/DraftChat';

/** The first message to another user. The server creates the conversation only when it is sent. */
export function DraftChatScreen() {
  if (!useFlag('messaging_profile_qr')) return <FailClosedScreen />;
  return (
    <RequireSession title="私信" reason="登录后发私信">
      <DraftChat />
    </RequireSession>
  );
}
