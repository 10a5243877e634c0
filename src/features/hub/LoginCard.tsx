import { screenRoute } from '@/core/navigation';
import { useFlag } from '@/core/services';
import { requestLogin } from '@/shell/session/requestLogin';
import { SpeechBubbleIcon } from '@/ui/primitives/icons';
import { EmptyState } from '@/ui/state';

/** Stands in the messages tab while nobody is signed in, and leads back to it. */
export function LoginCard() {
  const reason = `登录后查看你的${useFlag('ai_features') ? '助理对话、' : ''}私信与通知`;
  const signIn = () => requestLogin(reason, { pathname: screenRoute('CHAT_LIST') });
  return (
    <EmptyState
      fullscreen
      icon={SpeechBubbleIcon}
      title="登录后继续"
      hint={reason}
      action={{ label: '登录', onPress: signIn }}
    />
  );
}
