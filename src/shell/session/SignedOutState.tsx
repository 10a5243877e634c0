import { LogInIcon } from '@/ui/primitives/icons';
import { EmptyState } from '@/ui/state';
import type { LoginIntent } from './loginIntent';
import { requestLogin } from './requestLogin';

interface SignedOutStateProps {
  title?: string;
  /** Why a sign-in is asked for. */
  reason: string;
  /** Said here in place of the reason. */
  hint?: string;
  /** Where the sign-in leads, if not back here. */
  intent?: LoginIntent;
}

/** Stands in the place of what belongs to a person, while nobody is signed in. */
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
