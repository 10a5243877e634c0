import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function MessagingPrivacyScreen() {
  return <UnbuiltScreen title="消息与隐私" />;
}
