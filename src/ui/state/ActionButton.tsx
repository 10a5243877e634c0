import type { StyleProp, ViewStyle } from 'react-native';
import { ButtonFace, Pressable44 } from '@/ui/primitives';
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
  const { radius } = useTheme();
  const filled = variant === 'primary' && !disabled;
  return (
    <Pressable44
      accessibilityLabel={accessibilityLabel}
      disabled={disabled}
      onPress={onPress}
      // Rounds the ring that shows the keyboard's focus.
      style={[{ borderRadius: radius.button }, style]}
    >
      <ButtonFace
        label={label}
        fill={filled ? 'primary.fill' : 'quiet.fill'}
        tone={disabled ? 'disabled' : filled ? 'inverse' : 'primary'}
        // Without it there would be nothing to see of the button on a card of the same colour.
        hairline={!filled}
      />
    </Pressable44>
  );
}
