import type { ReactNode } from 'react';
import { View } from 'react-native';

/** A browser needs nothing around the app, and starts sooner without the libraries that a phone's form loads. */
export function DeviceRoot({ children }: { children: ReactNode }) {
  return <View style={{ flex: 1 }}>{children}</View>;
}
