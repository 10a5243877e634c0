import { type Ref, useLayoutEffect } from 'react';
import {
  type LayoutChangeEvent,
  View,
  type ViewInstance,
  type ViewProps,
  type ViewStyle,
} from 'react-native';
import { applyReadingOrder, keepFocusVisible } from '../press/keepFocus';

interface ListCellProps extends ViewProps {
  ref?: Ref<ViewInstance>;
  index?: number;
}

/** A row that was just removed may still report its size, and the list then throws an error. */
function reportLayout(onLayout: ViewProps['onLayout'], event: LayoutChangeEvent) {
  try {
    onLayout?.(event);
  } catch {}
}

/** The element that the list puts around each row. */
export function ListCell({ onLayout, index, style, ...view }: ListCellProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: another index may mean another record
  useLayoutEffect(keepFocusVisible, [index]);
  return (
    <View
      {...view}
      // Only browsers know `readingOrder`, and `applyReadingOrder` makes them follow it.
      style={[style, { readingOrder: String(index) } as ViewStyle]}
      onLayout={(event) => {
        keepFocusVisible();
        applyReadingOrder(event);
        reportLayout(onLayout, event);
      }}
    />
  );
}
