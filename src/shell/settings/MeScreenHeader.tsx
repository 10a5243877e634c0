import { useRouter } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon, Pressable44, Surface, Text } from '@/ui/primitives';
import { ChevronLeftIcon } from '@/ui/primitives/icons';
import { useTheme } from '@/ui/theme';

const SLOT = 32;

interface MeScreenHeaderProps {
  title: string;
  onBack?: () => void;
}

export function MeScreenHeader({ title, onBack }: MeScreenHeaderProps) {
  const router = useRouter();
  const { spacing } = useTheme();
  const { top } = useSafeAreaInsets();
  const goBack = () => {
    if (router.canGoBack()) router.back();
  };
  return (
    <Surface collapsable={false} hairline="bottom" style={{ paddingTop: top }}>
      <View style={[styles.bar, { paddingHorizontal: spacing[2] }]}>
        <View style={styles.slot}>
          <Pressable44 visualSize={SLOT} accessibilityLabel="返回" onPress={onBack ?? goBack}>
            <Icon icon={ChevronLeftIcon} />
          </Pressable44>
        </View>
        <Text
          role="headline"
          align="center"
          numberOfLines={1}
          accessibilityRole="header"
          style={styles.title}
        >
          {title}
        </Text>
        {/* Keeps the title in the middle of the page. */}
        <View style={styles.slot} />
      </View>
    </Surface>
  );
}

const styles = StyleSheet.create({
  bar: { height: 44, flexDirection: 'row', alignItems: 'center' },
  slot: { width: SLOT, alignItems: 'flex-start' },
  title: { flex: 1 },
});
