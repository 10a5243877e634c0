import { StyleSheet, View } from 'react-native';
import { components, useTheme } from '@/ui/theme';

const { outlineWidth: WIDTH } = components.messageActionMenu.selected;

/** Marks the part of a message whose menu is open, without changing its size. */
export function SelectedMark({ isOnPicture = false }: { isOnPicture?: boolean }) {
  const { colors, radius } = useTheme();
  return (
    <View
      testID="selected-bubble-mark"
      style={[
        StyleSheet.absoluteFill,
        {
          pointerEvents: 'none',
          borderWidth: WIDTH,
          borderColor: colors['text.primary'],
          borderRadius: radius.card,
        },
      ]}
    >
      {/* The picture may have the colour of the frame. */}
      {isOnPicture ? (
        <View
          style={{
            flex: 1,
            borderWidth: WIDTH,
            borderColor: colors['bg.canvas'],
            borderRadius: radius.card - WIDTH,
          }}
        />
      ) : null}
    </View>
  );
}
