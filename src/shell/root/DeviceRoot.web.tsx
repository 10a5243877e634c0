import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { SafeAreaFrameContext } from 'react-native-safe-area-context';

function measure() {
  const { clientWidth: width, clientHeight: height } = document.documentElement;
  return { x: 0, y: 0, width, height };
}

/**
 * Browsers do not need the libraries for touches and the keyboard, and start sooner without them. The window is
 * measured here, because the library for this does not notice when its size changes.
 */
export function DeviceRoot({ children }: { children: ReactNode }) {
  const [frame, setFrame] = useState(measure);
  useEffect(() => {
    const follow = () => setFrame(measure());
    addEventListener('resize', follow);
    return () => removeEventListener('resize', follow);
  }, []);
  return (
    <SafeAreaFrameContext value={frame}>
      <View style={{ flex: 1 }}>{children}</View>
    </SafeAreaFrameContext>
  );
}
