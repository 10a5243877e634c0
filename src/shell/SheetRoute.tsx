import { Stack, useIsFocused } from 'expo-router';
import type { ReactNode } from 'react';
import { ToastOverlayHost } from '@/ui/toasts/ToastHost';

/** A route that slides up over the screen it was opened from; `height` is its share of the window. */
export function SheetRoute({ height, children }: { height: number; children: ReactNode }) {
  return (
    <>
      <Stack.Screen
        options={{
          presentation: 'formSheet',
          sheetAllowedDetents: [height],
          sheetGrabberVisible: true,
          headerShown: false,
        }}
      />
      {children}
      {/* Under another page it would take the toasts out of sight. */}
      {useIsFocused() ? <ToastOverlayHost /> : null}
    </>
  );
}
