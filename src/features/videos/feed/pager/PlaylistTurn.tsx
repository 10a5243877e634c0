import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { SlideInLeft, SlideInRight } from 'react-native-reanimated';
import { motion, useTheme } from '@/ui/theme';
import { FirstPoster } from '../item/VideoPlaceholder';

const FROM_RIGHT = SlideInRight.duration(motion.standard);
const FROM_LEFT = SlideInLeft.duration(motion.standard);

interface PlaylistTurnProps {
  /** The index of the current playlist. The last of the `count` playlists is followed by the first. */
  index: number;
  count: number;
  /** The poster of the active video, or undefined while there is no video. */
  poster: string | null | undefined;
  /** Changes the playlist without an animation. */
  still: boolean;
  children: ReactNode;
}

/** Slides the next playlist in from its side, over the last poster of the previous one. */
export function PlaylistTurn({ index, count, poster, still, children }: PlaylistTurnProps) {
  const { colors } = useTheme();
  const [shown, setShown] = useState({ index, poster, turns: 0, from: FROM_RIGHT, behind: poster });
  if (shown.index !== index) {
    const isNext = (index - shown.index + count) % count <= count / 2;
    const turns = shown.turns + (still || shown.poster === undefined ? 0 : 1);
    setShown({ index, poster, turns, from: isNext ? FROM_RIGHT : FROM_LEFT, behind: shown.poster });
  } else if (shown.poster !== poster) setShown({ ...shown, poster });

  return (
    <>
      {shown.turns > 0 && !still && (
        <View style={StyleSheet.absoluteFill}>
          <FirstPoster posterUri={shown.behind ?? null} />
        </View>
      )}
      <Animated.View
        key={shown.turns}
        entering={shown.turns > 0 && !still ? shown.from : undefined}
        style={{ flex: 1, backgroundColor: colors['bg.canvas'] }}
      >
        {children}
      </Animated.View>
    </>
  );
}
