import { Icon, type IconGlyph, Pressable44, Text } from '@/ui/primitives';
import { minHitTarget, spacing } from '@/ui/theme';
import { useMenuEntry } from './menuEntry';

interface MenuRowProps {
  icon?: IconGlyph;
  label: string;
  accessibilityLabel?: string;
  /** For an action that cannot be undone. */
  danger?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

export function MenuRow({
  icon,
  label,
  accessibilityLabel = label,
  danger = false,
  disabled = false,
  onPress,
}: MenuRowProps) {
  const tone = disabled ? 'disabled' : danger ? 'danger' : 'primary';
  return (
    <Pressable44
      ref={useMenuEntry()}
      accessibilityLabel={accessibilityLabel}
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
      <Text role="callout" tone={tone} style={{ flexShrink: 1 }}>
        {label}
      </Text>
    </Pressable44>
  );
}
