import { StyleSheet } from 'react-native';
import { Icon, type IconGlyph, Pressable44, Text } from '@/ui/primitives';
import { CheckIcon } from '@/ui/primitives/icons';
import { components, spacing } from '@/ui/theme';

type SheetRowProps = {
  label: string;
  accessibilityLabel?: string;
  /** For a row that selects one of several options. Leave it out for an action. */
  selected?: boolean;
  disabled?: boolean;
  onPress: () => void;
} & (
  | { icon?: IconGlyph; danger?: false }
  /**
   * For an action that cannot be undone. The icon is red, because red text would be hard to read in the light scheme.
   */
  | { icon: IconGlyph; danger: true }
);

/** An action or an option in a sheet. */
export function SheetRow({
  label,
  accessibilityLabel = label,
  icon,
  selected,
  danger = false,
  disabled = false,
  onPress,
}: SheetRowProps) {
  const tone = disabled ? 'disabled' : danger ? 'danger' : selected ? 'playing' : 'primary';
  return (
    <Pressable44
      accessibilityRole={selected === undefined ? 'button' : 'radio'}
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ selected, disabled }}
      aria-checked={selected}
      disabled={disabled}
      onPress={onPress}
      style={styles.row}
    >
      {icon ? <Icon icon={icon} size={22} tone={danger ? 'danger' : 'secondary'} /> : null}
      <Text tone={tone} style={styles.label}>
        {label}
      </Text>
      {selected ? <Icon icon={CheckIcon} size={20} tone="playing" /> : null}
    </Pressable44>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing[3],
    minHeight: components.listItem.height,
    paddingVertical: spacing[2],
    paddingHorizontal: spacing.pageMargin,
  },
  label: { flex: 1 },
});
