import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import { LongWait } from '@/ui/state';
import { useTheme } from '@/ui/theme';
import type { Stage } from './createStage';
import type { VideoStageProps } from './videoStageProps';

/** The loading indicator is in the middle of the video, and this is below it. */
const BELOW_INDICATOR = 96;

interface SlowLoadingNoticeProps extends Pick<VideoStageProps, 'uri' | 'autoplay'> {
  stage: Stage;
}

/** Shown when a video that should be playing takes long to load. */
export function SlowLoadingNotice({ stage, uri, autoplay = true }: SlowLoadingNoticeProps) {
  const { colors, radius, spacing } = useTheme();
  const isWaiting = useStore(stage.view, (view) => {
    if (!view.isAllowed || view.problem || uri === null) return false;
    if (view.engine) return view.playing && view.isLoading;
    return !view.pausedChrome && (autoplay || view.hasUserStarted);
  });
  if (!isWaiting) return null;
  return (
    <View style={styles.area}>
      <LongWait
        color={colors['caption.ink']}
        style={{
          backgroundColor: colors['caption.overlay'],
          borderRadius: radius.chip,
          paddingHorizontal: spacing[2],
          paddingVertical: spacing[1],
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  area: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    paddingTop: BELOW_INDICATOR,
    pointerEvents: 'none',
  },
});
