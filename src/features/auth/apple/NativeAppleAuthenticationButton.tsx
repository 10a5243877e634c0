import {
  AppleAuthenticationButton,
  type AppleAuthenticationButtonProps,
  AppleAuthenticationButtonStyle,
  AppleAuthenticationButtonType,
} from 'expo-apple-authentication';
import type { ComponentType } from 'react';
import type { ProviderAuthPurpose } from '@/core/platform/types';
import { useTheme } from '@/ui/theme';

export interface AppleButtonProps {
  purpose: ProviderAuthPurpose;
  disabled: boolean;
  onPress: () => void;
  accessibilityLabel: string;
}

export const createNativeAppleAuthenticationButton = (
  Button: ComponentType<AppleAuthenticationButtonProps>,
) =>
  function AppleButton({ purpose, disabled, onPress, accessibilityLabel }: AppleButtonProps) {
    const { scheme, radius, hitTarget } = useTheme();
    return (
      <Button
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
  };

/** Apple's own button. It exists only on Apple devices. */
export const NativeAppleAuthenticationButton =
  createNativeAppleAuthenticationButton(AppleAuthenticationButton);
