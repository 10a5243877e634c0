import { StyleSheet, View } from 'react-native';
import { callServer } from '@/core/callServer';
import { services } from '@/core/services';
import { Pressable44, Text } from '@/ui/primitives';
import { GOOGLE_BRAND, useTheme } from '@/ui/theme';
import { OrUseEmail, ProviderErrorPanel } from '../providers/ProviderErrorPanel';
import { useProviderSignIn } from '../providers/useProviderSignIn';
import { GoogleGLogo } from './GoogleGLogo';
import { toGoogleAuthUiError } from './toGoogleAuthUiError';

/**
 * The Google button of the login screen, styled by Google's rules. It is shown above the form, or below it with
 * `isLast`.
 */
export function GoogleSignInControl({ isLast = false }: { isLast?: boolean }) {
  const { scheme, spacing } = useTheme();
  const { isWaiting, busy, error, signIn } = useProviderSignIn({
    getTokens: async () =>
      callServer('signInWithGoogle', { body: await services().platform.auth.google.authorize('sign-in') }),
    toUiError: toGoogleAuthUiError,
  });

  const { background, border, foreground } = GOOGLE_BRAND[scheme];
  return (
    <View testID="AUTH_LOGIN_SHEET.google" style={{ gap: spacing[2] }}>
      <Pressable44
        accessibilityLabel="使用 Google 登录"
        accessibilityState={{ disabled: busy }}
        disabled={busy}
        onPress={signIn}
        hitSlop={{ top: 4, bottom: 4 }}
        style={styles.touch}
      >
        <View style={[styles.pill, { backgroundColor: background, borderColor: border }]}>
          <View testID="AUTH_LOGIN_SHEET.google-logo-tile" style={styles.logoTile}>
            <GoogleGLogo />
          </View>
          {/* The button has a fixed height and a single line, so larger text would run into the logo. */}
          <Text role="callout" color={foreground} maxFontSizeMultiplier={1.3}>
            {isWaiting ? '正在等待 Google 验证…' : '使用 Google 登录'}
          </Text>
        </View>
      </Pressable44>
      <ProviderErrorPanel
        error={error}
        linkInstruction="请先在本页用原有邮箱和密码登录，再打开「设置 → 偏好设置 → 账号安全」，点击「连接 Google 登录」。为保护账号，不会仅凭同一邮箱自动合并。"
      />
      {isLast ? null : <OrUseEmail />}
    </View>
  );
}

const styles = StyleSheet.create({
  touch: { justifyContent: 'center' },
  pill: { height: 40, borderRadius: 20, borderWidth: 1, alignItems: 'center', justifyContent: 'center' },
  logoTile: {
    position: 'absolute',
    left: 8,
    width: 28,
    height: 28,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: GOOGLE_BRAND.logoTile,
  },
});
