import { LogInIcon } from '@/ui/primitives/icons';
import { EmptyState } from '@/ui/state';
import type { LoginIntent } from './loginIntent';
import { requestLogin } from './requestLogin';
import { useExpiredReason } from './useExpiredReason';

interface SignedOutStateProps {
  title?: string;
  /** Says why the user should sign in. */
  reason: string;
  /** Shown here instead of `reason`. The login screen still shows the reason. An expired session replaces both. */
  hint?: string;
  /** Where to go after the sign-in, if not back to this screen. */
  intent?: LoginIntent;
}

/** Shown instead of a user's own content after a sign-out. */
export function SignedOutState({
  title = '登录后可查看',
  reason,
  hint = reason,
  intent,
}: SignedOutStateProps) {
  const expiredReason = useExpiredReason();
  return (
    <EmptyState
      icon={LogInIcon}
      title={title}
      hint={expiredReason ?? hint}
      action={{ label: '登录', onPress: () => requestLogin(reason, intent) }}
    />
  );
}
