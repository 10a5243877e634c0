import { pushScreen } from '@/shell/openScreen';
import { TextLink } from '@/ui/form';
import { rememberEmail } from './rememberedEmail';

/**
 * Opens the page with the email of the sign-in, although the user may have typed another one into the registration
 * since.
 */
export const ForgotPasswordLink = ({ email }: { email?: string }) => (
  <TextLink
    role="caption"
    label="忘记密码"
    onPress={() => {
      if (email) rememberEmail(email);
      pushScreen('AUTH_FORGOT_PASSWORD');
    }}
  />
);
