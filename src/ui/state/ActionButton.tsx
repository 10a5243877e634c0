import type { StyleProp, ViewStyle } from 'react-native';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

export interface ActionButtonProps {
  label: string;
  accessibilityLabel?: string;
  onPress: () => void;
  variant?: 'primary' | 'quiet';
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The app's standard text button. */
export function ActionButton({
  label,
  accessibilityLabel = label,
  onPress,
  variant = 'primary',
  disabled = false,
  style,
}: ActionButtonProps) {
  const { colors, components, radius, spacing } = useTheme();
  const filled = variant === 'primary' && !disabled;
  const quiet = variant === 'quiet';
  return (
    <Pressable44
      accessibilityLabel={accessibilityLabel}
      disabled={disabled}
      onPress={onPress}
      // Rounds the ring that shows the keyboard's focus.
      style={[{ borderRadius: radius.button }, style]}
    >
      <Surface
        radius="button"
        hairline={quiet ? 'all' : 'none'}
        style={{
          minHeight: components.button.heightMd,
          // Both variants are equally high, also where enlarged text decides.
          paddingVertical: spacing[1] - (quiet ? 1 : 0),
          paddingHorizontal: components.button.paddingX,
          justifyContent: 'center',
          backgroundColor: colors[filled ? 'primary.fill' : 'quiet.fill'],
        }}
      >
        <Text role="callout" align="center" tone={disabled ? 'disabled' : filled ? 'inverse' : 'primary'}>
          {label}
        </Text>
      </Surface>
    </Pressable44>
  );
}
