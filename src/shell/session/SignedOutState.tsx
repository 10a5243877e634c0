import { LogInIcon } from '@/ui/primitives/icons';
import { EmptyState } from '@/ui/state';
import type { LoginIntent } from './loginIntent';
import { requestLogin } from './requestLogin';

interface SignedOutStateProps {
  title?: string;
  /** Says why the user should sign in. */
  reason: string;
  /** Shown here instead of `reason`. The login screen still shows the reason. */
  hint?: string;
  /** Where to go after the sign-in, if not back to this screen. */
  intent?: LoginIntent;
}

/** Shown instead of a user's own content after a sign-out. */
export const SignedOutState = ({
  title = '登录后可查看',
  reason,
  hint = reason,
  intent,
}: SignedOutStateProps) => (
  <EmptyState
    icon={LogInIcon}
    title={title}
    hint={hint}
    action={{ label: '登录', onPress: () => requestLogin(reason, intent) }}
  />
);
