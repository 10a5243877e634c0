import { screenRoute } from '@/core/navigation';
import { requestLogin } from '@/shell/session/requestLogin';
import { Icon, Text } from '@/ui/primitives';
import { SpeechBubbleIcon } from '@/ui/primitives/icons';
import { ActionButton } from '@/ui/state';
import { StateBody } from '@/ui/state/StateBody';

const REASON = '登录后查看你的私信与通知';

/** Stands in the messages tab while nobody is signed in, and leads back to it. */
export function LoginCard() {
  return (
    <StateBody fullscreen>
      <Icon icon={SpeechBubbleIcon} size={32} tone="tertiary" />
      <Text role="title2" align="center">
        登录后继续
      </Text>
      <Text role="caption" tone="secondary" align="center">
        {REASON}
      </Text>
      <ActionButton
        label="登录"
        onPress={() => requestLogin(REASON, { pathname: screenRoute('CHAT_LIST') })}
      />
    </StateBody>
  );
}
