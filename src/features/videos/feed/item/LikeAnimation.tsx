import { useEffect, useState } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';
import Animated, { FadeOut, ZoomIn } from 'react-native-reanimated';
import { Icon } from '@/ui/primitives';
import { HeartIcon } from '@/ui/primitives/icons';
import { iconography, motion, palette } from '@/ui/theme';

const SHOWN_MS = 700;

/** A heart that is shown on the video for a moment after a like. */
export function LikeAnimation({ frame }: { frame: ViewStyle }) {
  const [isShown, setIsShown] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setIsShown(false), SHOWN_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!isShown) return null;
  return (
    <Animated.View
      testID="like-sign"
      aria-hidden
      entering={ZoomIn.duration(motion.micro)}
      exiting={FadeOut.duration(motion.standard)}
      style={[styles.sign, frame]}
    >
      {/* Its dark edge is visible on a bright video. */}
      <Icon icon={HeartIcon} size={96} color={palette.sooty} strokeWidth={1.5 * iconography.stroke} />
      <Icon icon={HeartIcon} size={96} tone="danger" filled style={styles.upper} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  sign: {
    position: 'absolute',
    left: 0,
    right: 0,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  upper: { position: 'absolute' },
});
