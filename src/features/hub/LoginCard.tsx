import { screenRoute } from '@/core/navigation';
import { useFlag } from '@/core/services';
import { requestLogin } from '@/shell/session/requestLogin';
import { Icon, Text } from '@/ui/primitives';
import { SpeechBubbleIcon } from '@/ui/primitives/icons';
import { ActionButton } from '@/ui/state';
import { StateBody } from '@/ui/state/StateBody';

/** Stands in the messages tab while nobody is signed in, and leads back to it. */
export function LoginCard() {
  const reason = `登录后查看你的${useFlag('ai_features') ? '助理对话、' : ''}私信与通知`;
  return (
    <StateBody fullscreen>
      <Icon icon={SpeechBubbleIcon} size={32} tone="tertiary" />
      <Text role="title2" align="center">
        登录后继续
      </Text>
      <Text role="caption" tone="secondary" align="center">
        {reason}
      </Text>
      <ActionButton
        label="登录"
        onPress={() => requestLogin(reason, { pathname: screenRoute('CHAT_LIST') })}
      />
    </StateBody>
  );
}
