import { StyleSheet } from 'react-native';
import { Icon, type IconGlyph, Pressable44, Text } from '@/ui/primitives';
import { CheckIcon } from '@/ui/primitives/icons';
import { components, spacing } from '@/ui/theme';

type SheetRowProps = {
  label: string;
  accessibilityLabel?: string;
  /** For a row that chooses one of several; left out by a row that acts. */
  selected?: boolean;
  disabled?: boolean;
  onPress: () => void;
} & (
  | { icon?: IconGlyph; danger?: false }
  /**
   * What it does cannot be taken back. The icon is what is red: in the light scheme, red letters would be
   * hard to read.
   */
  | { icon: IconGlyph; danger: true }
);

/** What can be done or chosen in a sheet, across its whole width. */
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
