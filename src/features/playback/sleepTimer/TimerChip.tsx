import { StyleSheet } from 'react-native';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

export interface TimerChoiceProps {
  label: string;
  accessibilityLabel: string;
  /** Omit it for chips that are buttons rather than options. */
  selected?: boolean;
  onPress: () => void;
}

export function TimerChip({ label, accessibilityLabel, selected, onPress }: TimerChoiceProps) {
  const { colors, components, spacing } = useTheme();
  return (
    <Pressable44
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ selected }}
      hitSlop={CHIP_SLOP}
      onPress={onPress}
    >
      <Surface
        radius="chip"
        hairline="all"
        style={[
          styles.chip,
          {
            minHeight: components.button.heightSm,
            paddingHorizontal: spacing[3],
            backgroundColor: colors['quiet.fill'],
            borderColor: colors[selected ? 'accent.playing' : 'quiet.border'],
          },
        ]}
      >
        <Text role="caption" tone={selected ? 'playing' : 'primary'}>
          {label}
        </Text>
      </Surface>
    </Pressable44>
  );
}

export const CHIP_SLOP = { top: 8, bottom: 8 };

const styles = StyleSheet.create({ chip: { justifyContent: 'center', paddingVertical: 4 } });

/** A centred row of chips that wraps. The gaps keep the touch areas of two lines apart. */
export const chipRow = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', rowGap: 16, columnGap: 8 },
}).row;
