import type { Ref } from 'react';
import { View, type ViewProps } from 'react-native';

/** Holds a row in its place. One that has just left its list may still tell its size, and the list would throw over it. */
export const ListCell = ({ onLayout, ...view }: ViewProps & { ref?: Ref<View> }) => (
  <View
    {...view}
    onLayout={(event) => {
      try {
        onLayout?.(event);
      } catch {}
    }}
  />
);
