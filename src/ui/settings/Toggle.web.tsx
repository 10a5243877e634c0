import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTheme } from '@/ui/theme';
import type { ToggleProps } from './Toggle';

/** Browsers have no switch: this is a drawn one below an invisible checkbox. */
export function Toggle({ label, value, disabled, onValueChange }: ToggleProps) {
  const { colors } = useTheme();
  const [focused, setFocused] = useState(false);
  return (
    <View
      style={[
        styles.track,
        focused && [styles.focused, { outlineColor: colors['text.primary'] }],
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
        // Shows the outline only to users of the keyboard.
        onFocus={(event) => setFocused(event.target.matches(':focus-visible'))}
        onBlur={() => setFocused(false)}
        style={{ position: 'absolute', inset: -12, margin: 0, opacity: 0, cursor: 'pointer' }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  track: { width: 44, height: 26, borderRadius: 13, borderWidth: 1.5, justifyContent: 'center' },
  focused: { outlineWidth: 2, outlineStyle: 'solid', outlineOffset: 2 },
  thumb: { width: 17, height: 17, borderRadius: 9, marginLeft: 3 },
  on: { marginLeft: 21 },
});
