import type { ComponentType } from 'react';
import type { AppleAuthenticationPort } from '@/core/platform/types';
import { services } from '@/core/services';
import type { AppleIdentityBackend } from './contract';
import { createPublishedAppleIdentityBackend } from './identityBackend';
import { type AppleButtonProps, NativeAppleAuthenticationButton } from './NativeAppleAuthenticationButton';

export interface AppleAuthRuntime {
  enabled: boolean;
  native: AppleAuthenticationPort;
  backend?: AppleIdentityBackend;
  Button?: ComponentType<AppleButtonProps>;
}

let runtime: AppleAuthRuntime | undefined;

/** What Apple sign-in needs: the device's API, the server's operations and the button. */
export function appleAuthRuntime(): AppleAuthRuntime {
  runtime ??= {
    enabled: true,
    native: services().platform.auth.apple,
    backend: createPublishedAppleIdentityBackend(),
    Button: NativeAppleAuthenticationButton,
  };
  return runtime;
}

/** Whether this device can sign in with Apple. */
export function useAppleAuthAvailability(): boolean {
  const { enabled, backend, Button } = appleAuthRuntime();
  return services().platform.auth.appleButtonSupported && enabled && !!backend && !!Button;
}

/** Whether this device can only show if Apple sign-in is linked to the account. Linking needs an Apple device. */
export function useAppleIdentityReadable(): boolean {
  const { enabled, backend } = appleAuthRuntime();
  return services().platform.auth.appleIdentityReadOnly && enabled && !!backend;
}
