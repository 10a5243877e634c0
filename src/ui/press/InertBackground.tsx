import { type RefObject, useEffect } from 'react';
import { View, type ViewProps } from 'react-native';
import { giveFocus } from './giveFocus';

interface BehindProps extends ViewProps {
  /** Whether a panel is open over it. */
  isBehind: boolean;
  /** Gets the focus when the panel closes. */
  opener?: RefObject<View | null>;
}

/**
 * What lies behind a panel that is no window of its own. It stays in sight, but meanwhile it is neither heard
 * nor reached by a keyboard.
 */
export function InertBackground({ isBehind, opener, ...view }: BehindProps) {
  useEffect(() => {
    if (isBehind) return () => giveFocus(opener?.current);
  }, [isBehind, opener]);
  return (
    <View
      importantForAccessibility={isBehind ? 'no-hide-descendants' : 'auto'}
      // Only browsers know it. On iPhones the panel itself says that it is modal.
      {...{ inert: isBehind }}
      {...view}
    />
  );
}
