import { StyleSheet, View } from 'react-native';
import { components, useTheme } from '@/ui/theme';

/** Lies over the part of a message that a menu is open for, and changes nothing of its size. */
export function SelectedMark() {
  const { colors, radius } = useTheme();
  return (
    <View
      testID="selected-bubble-mark"
      style={[
        StyleSheet.absoluteFill,
        {
          pointerEvents: 'none',
          borderWidth: components.messageActionMenu.selected.outlineWidth,
          borderColor: colors['text.primary'],
          borderRadius: radius.card,
        },
      ]}
    />
  );
}
