import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { SlideInLeft, SlideInRight } from 'react-native-reanimated';
import { motion, useTheme } from '@/ui/theme';
import { FirstPoster } from '../item/VideoPlaceholder';

const FROM_RIGHT = SlideInRight.duration(motion.standard);
const FROM_LEFT = SlideInLeft.duration(motion.standard);

interface PlaylistTransitionProps {
  /** The index of the current playlist. The last of the `count` playlists is followed by the first. */
  index: number;
  count: number;
  /** The poster of the active video, or undefined while there is no video. */
  poster: string | null | undefined;
  /** Changes the playlist without an animation. */
  isInstant: boolean;
  children: ReactNode;
}

/** Slides the next playlist in from its side, over the last poster of the previous one. */
export function PlaylistTransition({ index, count, poster, isInstant, children }: PlaylistTransitionProps) {
  const { colors } = useTheme();
  const [shown, setShown] = useState({ index, poster, changes: 0, from: FROM_RIGHT, previousPoster: poster });
  if (shown.index !== index) {
    const isNext = (index - shown.index + count) % count <= count / 2;
    const changes = shown.changes + (isInstant || shown.poster === undefined ? 0 : 1);
    setShown({ index, poster, changes, from: isNext ? FROM_RIGHT : FROM_LEFT, previousPoster: shown.poster });
  } else if (shown.poster !== poster) setShown({ ...shown, poster });

  return (
    <>
      {shown.changes > 0 && !isInstant && (
        <View style={StyleSheet.absoluteFill}>
          <FirstPoster posterUri={shown.previousPoster ?? null} />
        </View>
      )}
      <Animated.View
        key={shown.changes}
        entering={shown.changes > 0 && !isInstant ? shown.from : undefined}
        style={{ flex: 1, backgroundColor: colors['bg.canvas'] }}
      >
        {children}
      </Animated.View>
    </>
  );
}
