import { type Ref, useLayoutEffect } from 'react';
import { type LayoutChangeEvent, View, type ViewProps, type ViewStyle } from 'react-native';
import { orderRows, stayInSight } from '../press/keepFocus';

interface ListCellProps extends ViewProps {
  ref?: Ref<View>;
  index?: number;
}

/** A row that was just removed may still report its size, and the list then throws an error. */
function tell(onLayout: ViewProps['onLayout'], event: LayoutChangeEvent) {
  try {
    onLayout?.(event);
  } catch {}
}

/** The container of a row. */
export function ListCell({ onLayout, index, style, ...view }: ListCellProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: another index may mean another record
  useLayoutEffect(stayInSight, [index]);
  return (
    <View
      {...view}
      // Only browsers know `readingOrder`, and `orderRows` makes them follow it.
      style={[style, { readingOrder: String(index) } as ViewStyle]}
      onLayout={(event) => {
        stayInSight();
        orderRows(event);
        tell(onLayout, event);
      }}
    />
  );
}
