import { StyleSheet, View } from 'react-native';
import { useTheme } from '@/ui/theme';
import type { ToggleProps } from './Toggle';

/** The browser has no switch of its own: a check box under a drawn one. */
export function Toggle({ label, value, disabled, onValueChange }: ToggleProps) {
  const { colors } = useTheme();
  return (
    <View
      style={[
        styles.track,
        {
          backgroundColor: colors[value ? 'accent.playing' : 'bg.surface'],
          borderColor: colors[value ? 'accent.playing' : 'text.tertiary'],
          opacity: disabled ? 0.5 : 1,
        },
      ]}
    >
      <View
        style={[
          styles.thumb,
          { backgroundColor: colors[value ? 'mediaAction.ink' : 'text.tertiary'] },
          value && styles.on,
        ]}
      />
      <input
        type="checkbox"
        role="switch"
        aria-label={label}
        aria-checked={value}
        checked={value}
        disabled={disabled}
        onChange={(event) => onValueChange(event.target.checked)}
        style={{ position: 'absolute', inset: -12, margin: 0, opacity: 0, cursor: 'pointer' }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  track: { width: 44, height: 26, borderRadius: 13, borderWidth: 1.5, justifyContent: 'center' },
  thumb: { width: 17, height: 17, borderRadius: 9, marginLeft: 3 },
  on: { marginLeft: 21 },
});
