import { Pressable44, Text } from '@/ui/primitives';
import { minHitTarget, useTheme } from '@/ui/theme';

interface TextLinkProps {
  label: string;
  accessibilityLabel?: string;
  role?: 'callout' | 'caption';
  onPress: () => void;
}

/**
 * A text button. Its touch area includes half of the gap above and below, so that it never overlaps that of the next
 * link.
 */
export function TextLink({ label, accessibilityLabel = label, role = 'callout', onPress }: TextLinkProps) {
  const { spacing } = useTheme();
  return (
    <Pressable44
      accessibilityRole="link"
      accessibilityLabel={accessibilityLabel}
      onPress={onPress}
      style={{ minHeight: minHitTarget, marginVertical: -spacing[3] / 2, justifyContent: 'center' }}
    >
      <Text role={role} tone="link" align="center">
        {label}
      </Text>
    </Pressable44>
  );
}
