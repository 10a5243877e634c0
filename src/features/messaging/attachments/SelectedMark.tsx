import { StyleSheet, View } from 'react-native';
import { components, useTheme } from '@/ui/theme';

/** Marks the part of a message whose menu is open, without changing its size. */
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
