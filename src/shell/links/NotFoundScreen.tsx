import { usePathname } from 'expo-router';
import { SafeAreaView } from 'react-native-safe-area-context';
import { DEFAULT_LANDING } from '@/core/navigation';
import { WEB_QR_LOGIN_ROUTE } from '@/core/navigation/webQrLogin';
import { returnTo } from '@/shell/returnTo';
import { Surface, Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { useTheme } from '@/ui/theme';
import { OpenInBrowserAction } from './OpenInBrowserAction';
import { useUnclaimedLink } from './useUnclaimedLink';

export function isQrLoginPath(path: string): boolean {
  const [bare = ''] = path.split(/[?#]/, 1);
  return bare === WEB_QR_LOGIN_ROUTE || bare.startsWith(`${WEB_QR_LOGIN_ROUTE}/`);
}

/** For an address that names no screen. */
export function NotFoundScreen() {
  const { spacing } = useTheme();
  const isQrLogin = isQrLoginPath(usePathname());
  const link = useUnclaimedLink();
  return (
    <Surface testID="app-not-found" style={{ flex: 1 }}>
      <SafeAreaView
        edges={['top', 'bottom']}
        style={{
          flex: 1,
          alignItems: 'center',
          justifyContent: 'center',
          gap: spacing[4],
          paddingHorizontal: spacing.pageMargin,
        }}
      >
        <Text role="title1" align="center">
          这个链接无法在 App 内打开
        </Text>
        {/* Narrow enough to break the longer text in the middle. */}
        <Text tone="secondary" align="center" style={{ maxWidth: 300 }}>
          {isQrLogin ? '请在 App 内「消息 → 扫一扫」扫描网页上的二维码。' : '你可以回到网页上继续这个操作。'}
        </Text>
        {link ? <OpenInBrowserAction url={link} /> : null}
        <ActionButton
          label="回到首页"
          variant={link ? 'quiet' : 'primary'}
          onPress={() => returnTo(DEFAULT_LANDING)}
        />
      </SafeAreaView>
    </Surface>
  );
}
