import { View } from 'react-native';
import { DEFAULT_LANDING, type ScreenId } from '@/core/navigation';
import { returnTo } from '@/shell/returnTo';
import { Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { useTheme } from '@/ui/theme';

/** In place of a screen that may not open here: it is switched off, or what was asked for is not there. */
export function FailClosedScreen({ screenId }: { screenId: ScreenId }) {
  const { colors, spacing } = useTheme();
  return (
    <View
      accessibilityLabel={screenId}
      style={{
        flex: 1,
        alignItems: 'center',
        justifyContent: 'center',
        gap: spacing[3],
        padding: spacing.pageMargin,
        backgroundColor: colors['bg.canvas'],
      }}
    >
      <Text role="headline" align="center">
        此链接暂不支持在 App 内打开
      </Text>
      <ActionButton label="回到首页" variant="quiet" onPress={() => returnTo(DEFAULT_LANDING)} />
    </View>
  );
}
