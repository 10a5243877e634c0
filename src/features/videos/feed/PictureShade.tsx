import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useTheme } from '@/ui/theme';

/** Darkens a picture behind what must be read on it. The shade reaches far beyond its box and has no edge. */
export function PictureShade({ style }: { style: StyleProp<ViewStyle> }) {
  const { colors } = useTheme();
  const shade = colors['tabbar.immersive.bg'];
  return (
    <View
      style={[
        {
          position: 'absolute',
          pointerEvents: 'none',
          borderRadius: 2,
          backgroundColor: shade,
          boxShadow: `0 0 24px 20px ${shade}`,
        },
        style,
      ]}
    />
  );
}
