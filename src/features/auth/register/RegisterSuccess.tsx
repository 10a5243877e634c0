import { MeScreen } from '@/shell/MeScreen';
import { useAndroidBackHandler } from '@/shell/useAndroidBackHandler';
import { ErrorBlock, Form, Headline, Note, Submit, TextLink } from '@/ui/form';
import { Surface, Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { useTheme } from '@/ui/theme';
import { goToLogin } from '../goToLogin';
import { useSingleVerificationResend } from '../useSingleVerificationResend';

interface RegisterSuccessProps {
  email: string;
  verificationEmailSent: boolean;
  onEdit: () => void;
}

export function RegisterSuccess({ email, verificationEmailSent, onEdit }: RegisterSuccessProps) {
  const { spacing } = useTheme();
  const resend = useSingleVerificationResend('暂时无法重新发送邮件');
  useAndroidBackHandler(() => {
    onEdit();
    return true;
  });
  return (
    <MeScreen testID="AUTH_REGISTER.success" title="注册成功" onBack={onEdit}>
      <Form>
        <Headline>账号已经创建</Headline>
        <Surface
          testID="AUTH_REGISTER.destination"
          level="surface"
          radius="card"
          hairline="all"
          style={{ padding: spacing[3], gap: spacing[1] }}
        >
          <Note centred>验证邮箱</Note>
          <Text role="callout" align="center">
            {email}
          </Text>
        </Surface>
        <Note>
          {verificationEmailSent
            ? '验证邮件请求已由服务商接受并正在处理；这不代表邮件已经送达。'
            : '账号已创建，但验证邮件尚未提交成功。请先核对上方邮箱。'}
        </Note>
        <Text role="caption" tone="danger">
          地址有误时请直接修改邮箱并重新注册；重复发送不能修正错址。重新注册还需要更换一个唯一 ID。
        </Text>
        {resend.wasAccepted ? (
          <Note accessibilityLiveRegion="polite">重新发送请求已受理并正在处理；这不代表邮件已经送达。</Note>
        ) : null}
        <ErrorBlock error={resend.error} />
        <TextLink label="修改邮箱／重新注册" onPress={onEdit} />
        {resend.isFinished ? null : (
          <ActionButton
            variant="quiet"
            label="地址正确，重新提交邮件请求"
            busy={resend.isRunning && '提交中…'}
            onPress={() => resend.send(email)}
          />
        )}
        <Submit label="返回登录" onPress={goToLogin} />
      </Form>
    </MeScreen>
  );
}
