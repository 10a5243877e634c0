import { type Ref, useLayoutEffect } from 'react';
import { type LayoutChangeEvent, View, type ViewProps, type ViewStyle } from 'react-native';
import { orderRows, stayInSight } from '../press/keepFocus';

interface ListCellProps extends ViewProps {
  ref?: Ref<View>;
  /** Of the row in its list. */
  index?: number;
}

/** A row that has just left its list may still tell its size, and the list would throw over it. */
function tell(onLayout: ViewProps['onLayout'], event: LayoutChangeEvent) {
  try {
    onLayout?.(event);
  } catch {}
}

/** Holds a row in its place. */
export function ListCell({ onLayout, index, style, ...view }: ListCellProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: another place may mean another record
  useLayoutEffect(stayInSight, [index]);
  return (
    <View
      {...view}
      // Only browsers know it, and `orderRows` has them heed it.
      style={[style, { readingOrder: String(index) } as ViewStyle]}
      onLayout={(event) => {
        stayInSight();
        orderRows(event);
        tell(onLayout, event);
      }}
    />
  );
}
