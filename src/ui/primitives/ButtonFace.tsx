import type { StyleProp, ViewStyle } from 'react-native';
import { type ColorTokenName, useTheme } from '../theme';
import { Surface } from './Surface';
import { Text, type TextTone } from './Text';

interface ButtonFaceProps {
  label: string;
  fill: ColorTokenName;
  tone?: TextTone;
  hairline?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The look of a text button, without any action: put it into a pressable. It grows with the text. */
export function ButtonFace({ label, fill, tone, hairline = false, style }: ButtonFaceProps) {
  const { colors, components, spacing } = useTheme();
  return (
    <Surface
      radius="button"
      hairline={hairline ? 'all' : 'none'}
      style={[
        {
          minHeight: components.button.heightMd,
          // Buttons with and without a border have the same height.
          paddingVertical: spacing[1] - (hairline ? 1 : 0),
          paddingHorizontal: components.button.paddingX,
          justifyContent: 'center',
          backgroundColor: colors[fill],
        },
        style,
      ]}
    >
      <Text role="callout" align="center" tone={tone}>
        {label}
      </Text>
    </Surface>
  );
}
