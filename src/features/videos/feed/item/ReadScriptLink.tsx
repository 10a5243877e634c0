import { Icon, Pressable44, Text } from '@/ui/primitives';
import { BookOpenIcon } from '@/ui/primitives/icons';
import { useTheme } from '@/ui/theme';

export function ReadScriptLink({ title, onPress }: { title: string; onPress: () => void }) {
  const { spacing } = useTheme();
  return (
    <Pressable44
      accessibilityLabel={`阅读${title}的脚本`}
      hitSlop={{ top: 13, bottom: 13 }}
      onPress={onPress}
      style={{ flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: spacing[1] }}
    >
      <Icon icon={BookOpenIcon} size={22} tone="link" />
      <Text role="callout" tone="link">
        阅读脚本
      </Text>
    </Pressable44>
  );
}
