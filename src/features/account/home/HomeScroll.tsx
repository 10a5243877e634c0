import { ScrollView, View, type ViewProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { usePageTitle } from '@/shell/usePageTitle';
import { useTheme } from '@/ui/theme';

export function HomeScroll(props: ViewProps) {
  const { colors, spacing } = useTheme();
  const { top } = useSafeAreaInsets();
  usePageTitle('设置');
  return (
    // Keeps the content from scrolling behind the status bar.
    <View style={{ flex: 1, paddingTop: top, backgroundColor: colors['bg.canvas'] }}>
      <ScrollView
        {...props}
        contentContainerStyle={{ paddingTop: spacing[4], paddingBottom: spacing[6], gap: spacing[4] }}
      />
    </View>
  );
}
