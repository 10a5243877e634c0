import { StyleSheet, View } from 'react-native';
import { initialWindowMetrics } from 'react-native-safe-area-context';
import { darkTheme } from '@/ui/theme';
import { Poster } from '../../player/Poster';
import { FEED_HEADER_HEIGHT } from '../../player/stageGeometry';
import { UNMEASURED_FRAME } from '../item/VideoPlaceholder';

/**
 * The poster of the first video, in the place where the feed will show it. It works without the app's context
 * providers.
 */
export function FeedPlaceholder({ posterUri }: { posterUri: string }) {
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.feed}>
      <View style={styles.page}>
        <View style={UNMEASURED_FRAME}>
          <Poster uri={posterUri} />
        </View>
      </View>
    </View>
  );
}

const { top, bottom } = initialWindowMetrics?.insets ?? { top: 0, bottom: 0 };

const styles = StyleSheet.create({
  feed: {
    ...StyleSheet.absoluteFill,
    paddingTop: top + FEED_HEADER_HEIGHT,
    paddingBottom: darkTheme.components.tabBar.height + bottom,
    backgroundColor: darkTheme.colors['bg.canvas'],
    pointerEvents: 'none',
  },
  page: { flex: 1 },
});
