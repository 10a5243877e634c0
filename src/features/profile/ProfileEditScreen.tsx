import { UnbuiltScreen } from '@/shell/UnbuiltScreen';

export function ProfileEditScreen() {
  return <UnbuiltScreen title="个人资料" />;
}
