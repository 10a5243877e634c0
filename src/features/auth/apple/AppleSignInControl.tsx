import { View } from 'react-native';
import { callServer } from '@/core/callServer';
import { services } from '@/core/services';
import { Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import { OrUseEmail, ProviderErrorPanel } from '../providers/ProviderErrorPanel';
import { useProviderSignIn } from '../providers/useProviderSignIn';
import { AppleButton } from './AppleButton';
import { toAppleAuthUiError } from './toAppleAuthUiError';

/** The Apple button of the login screen. Renders nothing on devices without Apple sign-in. */
export const AppleSignInControl = () =>
  services().platform.auth.appleButtonSupported ? <AppleSignIn /> : null;

function AppleSignIn() {
  const { spacing } = useTheme();
  const { isWaiting, busy, error, signIn } = useProviderSignIn({
    getTokens: async () =>
      callServer('signInWithApple', { body: await services().platform.auth.apple.authorize('sign-in') }),
    toUiError: toAppleAuthUiError,
  });
  return (
    <View testID="AUTH_LOGIN_SHEET.apple" style={{ gap: spacing[2] }}>
      <AppleButton purpose="sign-in" accessibilityLabel="使用 Apple 登录" disabled={busy} onPress={signIn} />
      {isWaiting ? (
        <Text role="caption" tone="secondary" align="center">
          正在等待 Apple 验证…
        </Text>
      ) : null}
      <ProviderErrorPanel
        error={error}
        linkInstruction="请先在本页用原有邮箱和密码登录，再打开「设置 → 偏好设置 → 账号安全」连接 Apple。为保护账号，不会仅凭同一邮箱自动合并。"
      />
      <OrUseEmail />
    </View>
  );
}
