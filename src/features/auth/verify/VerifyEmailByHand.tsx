import { useRouter } from 'expo-router';
import { useState } from 'react';
import { callServer } from '@/core/callServer';
import { normalizeEntry } from '@/core/contract/typedText';
import { MeScreen } from '@/shell/MeScreen';
import { ErrorBlock, Field, Form, type FormError, Headline, LATIN_CODE_FIELD, Note, Submit } from '@/ui/form';
import { INVALID_TOKEN_HINT, VERIFICATION_UNCLEAR } from '../authError';
import { goToLogin } from '../goToLogin';
import { useFormAction } from '../useFormAction';
import { grantWasMade } from './grantWasMade';
import { invalidateAfterVerification } from './invalidateAfterVerification';

const TITLE_OF_FAILURE = '验证失败';

export function VerifyEmailByHand() {
  const router = useRouter();
  const [token, setToken] = useState('');
  const [verified, setVerified] = useState(false);
  const [error, setError] = useState<FormError | null>(null);
  const verification = useFormAction(TITLE_OF_FAILURE, setError, VERIFICATION_UNCLEAR);

  const verify = () =>
    verification.start(async (withKey) => {
      const body = { token: normalizeEntry(token) };
      const result = await withKey(body, (key) => callServer('verifyEmail', { body, key }));
      setVerified(result.verified);
      if (result.verified) invalidateAfterVerification(grantWasMade(result));
      else setError({ title: TITLE_OF_FAILURE, hint: INVALID_TOKEN_HINT, requestId: null });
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
          <Field
            label="一次性验证凭证"
            preset={LATIN_CODE_FIELD}
            value={token}
            onChangeText={setToken}
            onSubmit={verify}
          />
        )}
        <ErrorBlock error={error} />
        {verified ? (
          <Submit label="返回登录" onPress={goBack} />
        ) : (
          <Submit label="验证邮箱" pending={verification.pending} onPress={verify} />
        )}
      </Form>
    </MeScreen>
  );
}
