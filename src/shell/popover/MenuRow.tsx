import { Icon, type IconGlyph, Pressable44, Text } from '@/ui/primitives';
import { minHitTarget, spacing } from '@/ui/theme';

interface MenuRowProps {
  icon?: IconGlyph;
  label: string;
  disabled?: boolean;
  onPress: () => void;
}

export function MenuRow({ icon, label, disabled, onPress }: MenuRowProps) {
  return (
    <Pressable44
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: spacing[2],
        minHeight: minHitTarget,
        paddingHorizontal: spacing[2],
      }}
    >
      {icon ? <Icon icon={icon} size={22} /> : null}
      <Text role="callout" tone={disabled ? 'disabled' : 'primary'} style={{ flexShrink: 1 }}>
        {label}
      </Text>
    </Pressable44>
  );
}
