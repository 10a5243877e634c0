import { type ReactNode, useRef, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, StyleProp, ViewStyle } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { horizontalTouchStyle } from '@/ui/press/horizontalTouchStyle';

export interface SidewaysScrollProps {
  /**
   * Called with the hidden width on each side. A swipe towards a hidden part scrolls; any other swipe may turn the
   * page.
   */
  onOverflow?: (left: number, right: number) => void;
  contentContainerStyle?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function SidewaysScroll({ onOverflow, contentContainerStyle, children }: SidewaysScrollProps) {
  const metrics = useRef({ frame: 0, content: 0, offset: 0 });
  const [canScrollLeft, setCanScrollLeft] = useState(false);
  const [canScrollRight, setCanScrollRight] = useState(false);
  function measure(change: Partial<typeof metrics.current>) {
    const { frame, content, offset } = Object.assign(metrics.current, change);
    const [left, right] = [offset, content - frame - offset];
    setCanScrollLeft(left > 1);
    setCanScrollRight(right > 1);
    onOverflow?.(left, right);
  }
  const updateOffset = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
    measure({ offset: nativeEvent.contentOffset.x });
  return (
    <ScrollView
      horizontal
      scrollEnabled={canScrollLeft || canScrollRight}
      contentContainerStyle={[contentContainerStyle, horizontalTouchStyle(canScrollLeft, canScrollRight)]}
      onLayout={({ nativeEvent }) => measure({ frame: nativeEvent.layout.width })}
      onContentSizeChange={(width) => measure({ content: width })}
      // Few events are enough: the final position is reported when scrolling ends.
      onScroll={updateOffset}
      scrollEventThrottle={100}
      onScrollEndDrag={updateOffset}
      onMomentumScrollEnd={updateOffset}
    >
      {children}
    </ScrollView>
  );
}
