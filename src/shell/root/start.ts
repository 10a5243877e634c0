import { type BootstrapResult, bootstrapApp } from '@/core/bootstrap';
import { tryGetBuildConfig } from '@/core/config/buildConfig';
import { services } from '@/core/services';

let begun: Promise<BootstrapResult> | null = null;

/** Lets the device and the server answer while the first screen is still being put together. */
export function beginStart(): void {
  if (!tryGetBuildConfig().ok) return;
  try {
    begun = bootstrapApp(services());
  } catch {
    // Whoever takes the start meets the error again, where it can be shown.
  }
}

/** The start that has begun, or a new one when that has been taken. */
export function takeStart(): Promise<BootstrapResult> {
  const start = begun ?? bootstrapApp(services());
  begun = null;
  return start;
}
