import { StyleSheet } from 'react-native';
import { Icon, Pressable44, Text } from '@/ui/primitives';
import { CheckIcon } from '@/ui/primitives/icons';
import { minHitTarget } from '@/ui/theme';
import type { TimerChoiceProps } from './TimerChip';

/** The same choice as a chip, across the whole width. */
export function TimerRow({ label, accessibilityLabel, selected, onPress }: TimerChoiceProps) {
  return (
    <Pressable44
      accessibilityRole="radio"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ selected }}
      aria-checked={selected}
      style={styles.row}
      onPress={onPress}
    >
      <Text tone={selected ? 'playing' : 'primary'} style={styles.label}>
        {label}
      </Text>
      {selected ? <Icon icon={CheckIcon} size={20} tone="playing" /> : null}
    </Pressable44>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: minHitTarget, paddingVertical: 8 },
  label: { flex: 1 },
});
