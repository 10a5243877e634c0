import {
  AppleAuthenticationButton,
  AppleAuthenticationButtonStyle,
  AppleAuthenticationButtonType,
} from 'expo-apple-authentication';
import type { ProviderAuthPurpose } from '@/core/platform/types';
import { useTheme } from '@/ui/theme';

interface AppleButtonProps {
  purpose: ProviderAuthPurpose;
  disabled: boolean;
  onPress: () => void;
  accessibilityLabel: string;
}

/** Apple's own button. It exists only on Apple devices. */
export function AppleButton({ purpose, disabled, onPress, accessibilityLabel }: AppleButtonProps) {
  const { scheme, radius, hitTarget } = useTheme();
  return (
    <AppleAuthenticationButton
      buttonType={AppleAuthenticationButtonType[purpose === 'sign-in' ? 'SIGN_IN' : 'CONTINUE']}
      buttonStyle={AppleAuthenticationButtonStyle[scheme === 'dark' ? 'WHITE' : 'BLACK']}
      cornerRadius={radius.button}
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ disabled }}
      // The system's button has no disabled state of its own.
      pointerEvents={disabled ? 'none' : 'auto'}
      onPress={() => {
        if (!disabled) onPress();
      }}
      style={{ width: '100%', height: hitTarget.min, opacity: disabled ? 0.5 : 1 }}
    />
  );
}
