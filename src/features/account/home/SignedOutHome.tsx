import { View } from 'react-native';
import { AccountLinks } from '@/features/auth/AccountLinks';
import { requestLogin } from '@/shell/session/requestLogin';
import { Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { useTheme } from '@/ui/theme';
import { HelpRows } from './HelpRows';
import { HomeScroll } from './HomeScroll';

const REASON = '登录后查看钱包、偏好与账号';

export function SignedOutHome() {
  const { spacing } = useTheme();
  return (
    <HomeScroll testID="ME_HOME.anonymous">
      <View style={{ gap: spacing[3], padding: spacing.pageMargin, paddingTop: spacing[8] }}>
        <Text role="title2" align="center" accessibilityRole="header">
          登录后继续
        </Text>
        <Text role="caption" tone="secondary" align="center">
          {REASON}
        </Text>
        <ActionButton label="登录" onPress={() => requestLogin(REASON)} />
        <AccountLinks />
      </View>
      <HelpRows />
    </HomeScroll>
  );
}
