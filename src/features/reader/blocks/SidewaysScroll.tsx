import { type ReactNode, useRef, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';

export interface SidewaysScrollProps {
  /** Hears whether there is anything to scroll, so that whoever turns pages knows whose a swipe is. */
  onOverflow?: (overflows: boolean) => void;
  contentContainerStyle?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function SidewaysScroll({ onOverflow, ...content }: SidewaysScrollProps) {
  const widths = useRef({ frame: 0, content: 0 });
  const [overflows, setOverflows] = useState(false);
  function measure(change: Partial<typeof widths.current>) {
    const { frame, content: width } = Object.assign(widths.current, change);
    setOverflows(width > frame + 1);
    onOverflow?.(width > frame + 1);
  }
  return (
    <ScrollView
      {...content}
      horizontal
      scrollEnabled={overflows}
      onLayout={({ nativeEvent }) => measure({ frame: nativeEvent.layout.width })}
      onContentSizeChange={(width) => measure({ content: width })}
    />
  );
}
