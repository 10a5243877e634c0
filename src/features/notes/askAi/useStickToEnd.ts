import { useEffect, useRef } from 'react';
import type { ScrollView, ScrollViewProps } from 'react-native';

/** Once it `grows`, the end of a page stays in sight until its reader scrolls up. Props for a ScrollView. */
export function useStickToEnd(grows: boolean) {
  const ref = useRef<ScrollView>(null);
  const isFollowing = useRef(false);
  const latest = useRef({ y: 0, height: 0 });
  useEffect(() => {
    if (!grows) return;
    isFollowing.current = true;
    ref.current?.scrollToEnd();
  }, [grows]);

  return {
    ref,
    scrollEventThrottle: 64,
    onScroll({ nativeEvent: { contentOffset, contentSize } }) {
      const { y, height } = latest.current;
      // A page that has become shorter moves up by itself.
      if (contentOffset.y < y && contentSize.height >= height) isFollowing.current = false;
      latest.current = { y: contentOffset.y, height: contentSize.height };
    },
    onContentSizeChange() {
      if (isFollowing.current) ref.current?.scrollToEnd({ animated: false });
    },
  } satisfies ScrollViewProps & { ref: unknown };
}
