import { useRouter } from 'expo-router';
import { useState } from 'react';
import { callServer } from '@/core/callServer';
import { normalizeEntry } from '@/core/contract/typedText';
import { ApiError } from '@/core/operations';
import { parseVerifyEmailUrl } from '@/shell/links/verifyEmailLink';
import { MeScreen } from '@/shell/MeScreen';
import { Form, Headline, LabelledField, Note, Submit } from '@/ui/form';
import { LATIN_CODE_FIELD } from '@/ui/form/fieldPresets';
import { useAction } from '@/ui/form/useAction';
import { AuthErrorBlock } from '../AuthErrorBlock';
import { VERIFICATION_UNCLEAR } from '../authError';
import { goToLogin } from '../goToLogin';
import { grantWasMade } from './grantWasMade';
import { invalidateAfterVerification } from './invalidateAfterVerification';

export function VerifyEmailByHand() {
  const router = useRouter();
  const [token, setToken] = useState('');
  const [verified, setVerified] = useState(false);
  const verification = useAction();

  const verify = () =>
    verification.run(async (withKey) => {
      const entry = normalizeEntry(token);
      // Some users paste the whole link.
      const body = { token: parseVerifyEmailUrl(entry) ?? entry };
      const result = await withKey(body, (key) => callServer('verifyEmail', { body, key }));
      if (!result.verified) throw new ApiError({ status: 400, code: 'TOKEN_INVALID', local: true });
      setVerified(true);
      invalidateAfterVerification(grantWasMade(result));
    });

  const goBack = () => (router.canGoBack() ? router.back() : goToLogin());

  return (
    <MeScreen testID="AUTH_VERIFY_RESULT" title="验证邮箱" keyboardAvoiding>
      <Form>
        <Note>验证链接尚未启用 App Link。请从邮件复制一次性凭证后在这里继续。</Note>
        {verified ? (
          <>
            <Headline>邮箱已验证</Headline>
            <Note centred>返回登录后，可继续完成登录。</Note>
          </>
        ) : (
          <LabelledField
            label="一次性验证凭证"
            preset={LATIN_CODE_FIELD}
            value={token}
            onChangeText={(text) => {
              setToken(text);
              verification.clearError();
            }}
            onSubmit={verify}
          />
        )}
        <AuthErrorBlock error={verification.error} title="验证失败" unclear={VERIFICATION_UNCLEAR} />
        {verified ? (
          <Submit label="返回登录" onPress={goBack} />
        ) : (
          <Submit label="验证邮箱" pending={verification.pending} onPress={verify} />
        )}
      </Form>
    </MeScreen>
  );
}
