import { type RefObject, useEffect } from 'react';
import { View, type ViewProps } from 'react-native';
import { giveFocus } from './giveFocus';

interface InertBackgroundProps extends ViewProps {
  /** Whether a panel is open over this view. */
  isBehind: boolean;
  /** Gets the focus when the panel closes. */
  opener?: RefObject<View | null>;
}

/**
 * The content behind a panel that is not a window of its own. It stays visible, but while the panel is open, neither
 * screen readers nor the keyboard reach it.
 */
export function InertBackground({ isBehind, opener, ...view }: InertBackgroundProps) {
  useEffect(() => {
    if (isBehind) return () => giveFocus(opener?.current);
  }, [isBehind, opener]);
  return (
    <View
      importantForAccessibility={isBehind ? 'no-hide-descendants' : 'auto'}
      // Only browsers know `inert`. On iPhones, the panel itself is marked as modal.
      {...{ inert: isBehind }}
      {...view}
    />
  );
}
