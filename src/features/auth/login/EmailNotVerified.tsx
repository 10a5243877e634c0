import { MeScreen } from '@/shell/MeScreen';
import { pushScreen } from '@/shell/openScreen';
import { ErrorBlock, Failure, Form, Note, Submit, TextLink } from '@/ui/form';
import { Surface, Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { useTheme } from '@/ui/theme';
import type { useSingleVerificationResend } from '../useSingleVerificationResend';

interface EmailNotVerifiedProps {
  reason?: string;
  email: string;
  /** The user has pressed "continue", but the server has received no confirmation yet. */
  isStillUnverified: boolean;
  resend: ReturnType<typeof useSingleVerificationResend>;
  onBack: () => void;
  /** Signs in again with the same email and password. */
  onContinue: () => void;
  onUseAnotherAccount: () => void;
}

/** Replaces the login form when the account exists but its email is not verified. */
export function EmailNotVerified({
  reason,
  email,
  isStillUnverified,
  resend,
  onBack,
  onContinue,
  onUseAnotherAccount,
}: EmailNotVerifiedProps) {
  const { spacing } = useTheme();
  return (
    <MeScreen testID="AUTH_LOGIN_SHEET.email-not-verified" title="验证邮箱" onBack={onBack}>
      <Form>
        {reason ? <Note centred>{reason}</Note> : null}
        <Surface
          accessibilityRole="alert"
          accessibilityLiveRegion="polite"
          level="surface3.attention"
          radius="card"
          style={{ padding: spacing[4], gap: spacing[2] }}
        >
          <Text inLiveRegion role="headline" align="center">
            账号已创建，尚未完成邮箱验证
          </Text>
          <Note centred>验证邮箱</Note>
          <Text role="callout" align="center">
            {email}
          </Text>
          <Note centred>
            请检查收件箱（Inbox）、垃圾邮件（Spam）、推广邮件（Promotions）和所有邮件（All Mail）。
          </Note>
        </Surface>
        {resend.wasAccepted ? (
          <Note accessibilityLiveRegion="polite">
            验证邮件请求已提交，请继续检查邮箱；这不代表邮件已经送达。
          </Note>
        ) : null}
        <ErrorBlock error={resend.error} />
        {resend.isFinished ? null : (
          <ActionButton
            variant="quiet"
            label="重新提交验证邮件请求"
            busy={resend.isRunning && '提交中…'}
            onPress={() => resend.send(email)}
          />
        )}
        <ActionButton variant="quiet" label="输入验证凭证" onPress={() => pushScreen('AUTH_VERIFY_RESULT')} />
        {isStillUnverified ? (
          <Failure>还没有收到验证结果，请先打开验证邮件里的链接，再继续登录。</Failure>
        ) : null}
        <Submit label="我已验证，继续登录" onPress={onContinue} />
        <TextLink label="修改邮箱／重新注册" onPress={() => pushScreen('AUTH_REGISTER')} />
        <TextLink label="使用其他账号登录" onPress={onUseAnotherAccount} />
        <TextLink role="caption" label="忘记密码" onPress={() => pushScreen('AUTH_FORGOT_PASSWORD')} />
      </Form>
    </MeScreen>
  );
}
