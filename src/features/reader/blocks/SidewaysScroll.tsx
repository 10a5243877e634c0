import { type ReactNode, useRef, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, StyleProp, ViewStyle } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { sidewaysTouch } from '@/ui/press/sidewaysTouch';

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
  const place = useRef({ frame: 0, content: 0, offset: 0 });
  const [goesLeft, setGoesLeft] = useState(false);
  const [goesRight, setGoesRight] = useState(false);
  function measure(change: Partial<typeof place.current>) {
    const { frame, content, offset } = Object.assign(place.current, change);
    const [left, right] = [offset, content - frame - offset];
    setGoesLeft(left > 1);
    setGoesRight(right > 1);
    onOverflow?.(left, right);
  }
  const follow = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
    measure({ offset: nativeEvent.contentOffset.x });
  return (
    <ScrollView
      horizontal
      scrollEnabled={goesLeft || goesRight}
      contentContainerStyle={[contentContainerStyle, sidewaysTouch(goesLeft, goesRight)]}
      onLayout={({ nativeEvent }) => measure({ frame: nativeEvent.layout.width })}
      onContentSizeChange={(width) => measure({ content: width })}
      // Few events are enough: the final position is reported when scrolling ends.
      onScroll={follow}
      scrollEventThrottle={100}
      onScrollEndDrag={follow}
      onMomentumScrollEnd={follow}
    >
      {children}
    </ScrollView>
  );
}
