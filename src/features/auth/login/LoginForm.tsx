import { MeScreen } from '@/shell/MeScreen';
import { Form, Note, Submit } from '@/ui/form';
import { AccountLinks } from '../AccountLinks';
import { AuthErrorBlock } from '../AuthErrorBlock';
import { AppleSignInControl } from '../apple';
import { CredentialFields, type Credentials } from '../CredentialFields';
import { GoogleSignInControl, useGoogleButtonPosition } from '../google';
import { ProviderControlBoundary } from '../providers/ProviderControlBoundary';

interface LoginFormProps extends Credentials {
  reason?: string;
  error: unknown;
  pending: boolean;
  onSubmit: () => void;
}

export function LoginForm({ reason, error, pending, onSubmit, ...credentials }: LoginFormProps) {
  const google = useGoogleButtonPosition();
  const googleControl = (
    <ProviderControlBoundary provider="Google">
      <GoogleSignInControl isLast={google === 'last'} />
    </ProviderControlBoundary>
  );
  return (
    <MeScreen testID="AUTH_LOGIN_SHEET" title="登录" keyboardAvoiding>
      {google === undefined ? null : (
        <Form>
          {reason ? <Note centred>{reason}</Note> : null}
          <ProviderControlBoundary provider="Apple">
            <AppleSignInControl />
          </ProviderControlBoundary>
          {google === 'first' ? googleControl : null}
          <CredentialFields {...credentials} onSubmit={onSubmit} />
          <AuthErrorBlock error={error} title="登录失败" />
          <Submit label="登录" pending={pending} onPress={onSubmit} />
          <AccountLinks />
          {google === 'last' ? googleControl : null}
        </Form>
      )}
    </MeScreen>
  );
}
