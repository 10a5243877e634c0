import { Pressable44, Surface, Text } from '@/ui/primitives';
import { components, spacing } from '@/ui/theme';

interface LinkChipProps {
  label: string;
  accessibilityLabel?: string;
  onPress: () => void;
}

/** One of several links of a text. */
export const LinkChip = ({ label, accessibilityLabel = label, onPress }: LinkChipProps) => (
  <Pressable44
    accessibilityRole="link"
    accessibilityLabel={accessibilityLabel}
    hitSlop={{ top: 9, bottom: 9 }}
    onPress={onPress}
  >
    <Surface
      radius="chip"
      hairline="all"
      style={{
        minHeight: components.filterChip.height,
        justifyContent: 'center',
        paddingHorizontal: spacing[3],
      }}
    >
      <Text role="caption">{label}</Text>
    </Surface>
  </Pressable44>
);
