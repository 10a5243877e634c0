import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useTheme } from '@/ui/theme';
import { Poster } from '../../player/Poster';
import { FEED_VIDEO_CENTER_RATIO, VIDEO_ASPECT_RATIO } from '../../player/stageGeometry';

/** The place of the video while the height of the page is unknown. It is correct for all pages that are high enough. */
export const UNMEASURED_FRAME: ViewStyle = {
  position: 'absolute',
  left: 0,
  right: 0,
  top: `${100 * FEED_VIDEO_CENTER_RATIO}%`,
  aspectRatio: VIDEO_ASPECT_RATIO,
  transform: [{ translateY: '-50%' }],
};

interface VideoPlaceholderProps {
  posterUri: string | null;
  frame: ViewStyle;
  /** Shown in place of the video. */
  children: ReactNode;
}

/** A page without a player. */
export function VideoPlaceholder({ posterUri, frame, children }: VideoPlaceholderProps) {
  const { colors } = useTheme();
  return (
    <View style={styles.page}>
      <Poster uri={posterUri} blurred />
      <View style={[StyleSheet.absoluteFill, { backgroundColor: colors['overlay.scrim'] }]} />
      <View style={[styles.frame, frame]}>{children}</View>
    </View>
  );
}

/** The poster of the first video, shown until the list knows its height. */
export function FirstPoster({ posterUri }: { posterUri: string | null }) {
  return (
    <VideoPlaceholder posterUri={posterUri} frame={UNMEASURED_FRAME}>
      <Poster uri={posterUri} />
    </VideoPlaceholder>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, overflow: 'hidden' },
  frame: { position: 'absolute', left: 0, right: 0 },
});
