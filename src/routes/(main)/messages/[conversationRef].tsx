import { useRouteFocused } from '@/core/navigation';
import { MsgConversationScreen } from '@/features/messaging/MsgConversationScreen';
import { useRouteParam } from '@/shell/useRouteParam';

export default function MsgConversationRoute() {
  return (
    <MsgConversationScreen conversationRef={useRouteParam('conversationRef')} focused={useRouteFocused()} />
  );
}
