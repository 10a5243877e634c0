import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { getCameraPermission, requestCameraPermission } from '@/core/platform/cameraPermission';
import type { PermissionState } from '@/core/platform/types';
import { services } from '@/core/services';
import { useSingleAction } from '@/ui/form';
import { useIsForeground } from '@/ui/hooks';

/** Returns null until the device has responded. Asks for the permission once, while the screen is focused. */
export function useCameraPermission(isFocused: boolean) {
  const [state, setState] = useState<PermissionState | null>(null);
  const { run } = useSingleAction();
  const { toState } = services().platform.permissions;

  const request = useCallback(
    () => run(async () => setState(toState(await requestCameraPermission()))),
    [run, toState],
  );
  const look = useEffectEvent(async () => {
    if (state === 'granted') return;
    const now = toState(await getCameraPermission());
    setState(now);
    if (now === 'undetermined') await request();
  });
  // The user may have changed the permission in the system's settings.
  const isSeen = useIsForeground() && isFocused;
  useEffect(() => {
    if (isSeen) look();
  }, [isSeen]);

  return { state, request };
}
