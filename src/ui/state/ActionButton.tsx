import type { StyleProp, ViewStyle } from 'react-native';
import { ButtonFace, Pressable44 } from '@/ui/primitives';
import { components, minHitTarget, useTheme } from '@/ui/theme';

export interface ActionButtonProps {
  label: string;
  accessibilityLabel?: string;
  onPress: () => void;
  variant?: 'primary' | 'quiet';
  disabled?: boolean;
  /** Replaces the label while the action is in progress. The button then ignores presses. */
  busy?: string | false;
  /** The visible height. A small button has a higher touch area. */
  height?: number;
  style?: StyleProp<ViewStyle>;
}

/** The app's standard text button. */
export function ActionButton({
  label,
  accessibilityLabel,
  onPress,
  variant = 'primary',
  disabled = false,
  busy = false,
  height = components.button.heightMd,
  style,
}: ActionButtonProps) {
  const { radius } = useTheme();
  const isOff = disabled || busy !== false;
  const filled = variant === 'primary' && !isOff;
  const shown = busy || label;
  const reach = Math.max(0, (minHitTarget - height) / 2);
  return (
    <Pressable44
      accessibilityLabel={accessibilityLabel ?? shown}
      aria-busy={busy !== false}
      disabled={isOff}
      onPress={onPress}
      hitSlop={{ top: reach, bottom: reach }}
      // Rounds the outline of the keyboard's focus.
      style={[{ borderRadius: radius.button }, style]}
    >
      <ButtonFace
        label={shown}
        fill={filled ? 'primary.fill' : 'quiet.fill'}
        tone={busy ? 'secondary' : disabled ? 'disabled' : filled ? 'inverse' : 'primary'}
        // On a card of the same colour, only the border shows that this is a button.
        hairline={!filled}
        style={{ minHeight: height }}
      />
    </Pressable44>
  );
}
