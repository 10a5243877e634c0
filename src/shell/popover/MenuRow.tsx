import { Pressable44, Text } from '@/ui/primitives';
import { minHitTarget, spacing } from '@/ui/theme';

interface MenuRowProps {
  label: string;
  disabled?: boolean;
  onPress: () => void;
}

export function MenuRow({ label, disabled, onPress }: MenuRowProps) {
  return (
    <Pressable44
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      style={{ minHeight: minHitTarget, justifyContent: 'center', paddingHorizontal: spacing[2] }}
    >
      <Text role="callout" tone={disabled ? 'disabled' : 'primary'}>
        {label}
      </Text>
    </Pressable44>
  );
}
