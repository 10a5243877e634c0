import { services } from '@/core/services';
import { TextLink, useSingleAction } from '@/ui/form';

export function SignOutLink() {
  const { run } = useSingleAction();
  return <TextLink label="退出登录" onPress={() => run(() => services().session.logout())} />;
}
