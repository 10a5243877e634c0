import { useEffect, useRef } from 'react';
import type { ScrollView, ScrollViewProps } from 'react-native';

/** Keeps the end of a growing page in sight while it `grows`, until its reader scrolls up. Props for a ScrollView. */
export function useFollowedEnd(grows: boolean) {
  const ref = useRef<ScrollView>(null);
  const isFollowing = useRef(false);
  const top = useRef(0);
  useEffect(() => {
    if (!grows) return;
    isFollowing.current = true;
    ref.current?.scrollToEnd();
  }, [grows]);

  return {
    ref,
    scrollEventThrottle: 64,
    onScroll({ nativeEvent: { contentOffset } }) {
      if (contentOffset.y < top.current) isFollowing.current = false;
      top.current = contentOffset.y;
    },
    onContentSizeChange() {
      if (grows && isFollowing.current) ref.current?.scrollToEnd({ animated: false });
    },
  } satisfies ScrollViewProps & { ref: unknown };
}
