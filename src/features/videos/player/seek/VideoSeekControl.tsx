import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  type SharedValue,
  useAnimatedProps,
  useAnimatedStyle,
  useDerivedValue,
} from 'react-native-reanimated';
import { useFontScale } from '@/ui/hooks';
import { adjustable } from '@/ui/press/adjustable';
import { seekKeys } from '@/ui/press/seekKeys';
import { Text } from '@/ui/primitives';
import { scaledType } from '@/ui/primitives/scaledType';
import { components, palette, radius, useTheme } from '@/ui/theme';
import type { ContentRotation } from '../rotation/gravityRotation';
import { MIN_TOUCH_TARGET } from '../stageGeometry';
import {
  clampSeekPosition,
  formatVideoTime,
  VIDEO_SEEK_ACCENT_TOKEN,
  VIDEO_SEEK_ACCESSIBILITY_STEP_SEC,
  VIDEO_SEEK_EDGE_GUARD,
  VIDEO_SEEK_TRACK_PALETTE,
} from './seekControl';
import { useSeekGesture } from './useSeekGesture';

const { progress: TRACK, progressDragging: TRACK_SCRUBBING } = components.videoFeed;
const THUMB = 12;
/** The dark edge around the track and the thumb, which keeps them visible on a bright video. */
const EDGE = 1.5;
/**
 * Distance of the preview from the bottom of the control. In fullscreen, there is space for two lines of captions
 * between them.
 */
const PREVIEW_BOTTOM = 38;
const FULLSCREEN_PREVIEW_BOTTOM = 84;

interface VideoSeekControlProps {
  positionSec: number;
  /** 0 until it is known. */
  durationSec: number;
  onCommit: (positionSec: number) => void;
  onScrubbingChange?: (isScrubbing: boolean) => void;
  disabledReason?: string;
  testID?: string;
  areaHeight?: number;
  /** Distance of the track from the bottom of the control. */
  trackBottom?: number;
  /** The rotation of the control in fullscreen. In browsers, it is needed to convert the position of touches. */
  rotation?: ContentRotation;
}

/** Shows the position of the video, and lets the user change it. */
export function VideoSeekControl({
  positionSec,
  durationSec,
  onCommit,
  onScrubbingChange,
  disabledReason = '视频时长尚不可用',
  testID = 'video-seek-control',
  areaHeight = 0,
  trackBottom = 0,
  rotation,
}: VideoSeekControlProps) {
  const { colors } = useTheme();
  const [width, setWidth] = useState(0);
  const [isScrubbing, setIsScrubbing] = useState(false);
  const height = Math.max(areaHeight, MIN_TOUCH_TARGET);

  const isSeekable = Number.isFinite(durationSec) && durationSec > 0;

  const { gesture, playedSec, previewSec } = useSeekGesture({
    width,
    height,
    rotation,
    durationSec: isSeekable ? durationSec : 0,
    onCommit,
    onScrubbingChange: setIsScrubbing,
  });
  const report = useEffectEvent((next: boolean) => onScrubbingChange?.(next));
  useEffect(() => {
    if (!isScrubbing) return;
    report(true);
    // Also runs when the control unmounts during a drag.
    return () => report(false);
  }, [isScrubbing]);

  const shownSec = clampSeekPosition(positionSec, durationSec) ?? 0;
  useEffect(() => {
    if (!isScrubbing) playedSec.set(shownSec);
  }, [playedSec, shownSec, isScrubbing]);

  const playedWidth = useDerivedValue(() =>
    durationSec > 0 ? ((previewSec.get() ?? playedSec.get()) / durationSec) * width : 0,
  );
  const playedStyle = useAnimatedStyle(() => ({ transform: [{ translateX: playedWidth.get() }] }));
  const thumbStyle = useAnimatedStyle(() => ({
    transform: [{ translateX: playedWidth.get() - THUMB / 2 - EDGE }],
  }));
  const trackHeight = isScrubbing ? TRACK_SCRUBBING : TRACK;
  const accent = { backgroundColor: colors[VIDEO_SEEK_ACCENT_TOKEN], borderColor: colors['quiet.fill'] };

  const stepSec = VIDEO_SEEK_ACCESSIBILITY_STEP_SEC;
  const seek = (seconds: number) => {
    const target = clampSeekPosition(seconds, durationSec);
    if (isSeekable && target !== null) onCommit(target);
  };

  return (
    <GestureDetector gesture={gesture} touchAction={rotation ? 'none' : 'pan-y'}>
      <View
        testID={testID}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        // A drag on the bar must not swipe the page around it, even if the video has no known duration.
        onStartShouldSetResponder={() => true}
        onResponderTerminationRequest={() => false}
        {...adjustable({
          forward: '快进五秒',
          back: '后退五秒',
          onStep: (direction) => seek(positionSec + direction * stepSec),
          keys: seekKeys({ positionSec, durationSec, stepSec }, seek),
        })}
        accessibilityLabel="视频播放进度"
        accessibilityHint={isSeekable ? '上下滑动调整五秒，也可在进度条上点击或拖动' : disabledReason}
        aria-disabled={!isSeekable}
        aria-valuemin={0}
        aria-valuemax={Math.round(durationSec)}
        aria-valuenow={Math.round(shownSec)}
        aria-valuetext={`${formatVideoTime(shownSec)} / ${formatVideoTime(durationSec)}`}
        style={[styles.control, { height }]}
      >
        <View
          style={[
            styles.edge,
            {
              bottom: trackBottom - EDGE,
              height: trackHeight + 2 * EDGE,
              backgroundColor: colors['quiet.fill'],
            },
          ]}
        />
        <View testID={`${testID}-track`} style={[styles.track, { bottom: trackBottom, height: trackHeight }]}>
          <Animated.View testID={`${testID}-played`} style={[styles.played, accent, playedStyle]} />
        </View>
        {durationSec > 0 ? (
          <Animated.View
            testID={`${testID}-thumb`}
            style={[styles.thumb, accent, { bottom: trackBottom - 5 - EDGE }, thumbStyle]}
          />
        ) : null}
        {isScrubbing ? (
          <SeekPreview
            previewSec={previewSec}
            durationSec={durationSec}
            bottom={rotation ? FULLSCREEN_PREVIEW_BOTTOM : PREVIEW_BOTTOM}
          />
        ) : null}
      </View>
    </GestureDetector>
  );
}

const AnimatedTextInput = Animated.createAnimatedComponent(TextInput);

interface SeekPreviewProps {
  previewSec: SharedValue<number | null>;
  durationSec: number;
  bottom: number;
}

/**
 * The time under the finger. It changes with every move, and only the text of an input can be changed without a render.
 */
function SeekPreview({ previewSec, durationSec, bottom }: SeekPreviewProps) {
  const { colors, dynamicType, radius, typography } = useTheme();
  const fontScale = useFontScale();
  const total = formatVideoTime(durationSec);
  const text = useAnimatedProps(() => {
    const preview = `${formatVideoTime(previewSec.get() ?? 0)} / ${total}`;
    return { text: preview, defaultValue: preview };
  });
  return (
    <View
      aria-hidden
      style={[styles.bubble, { bottom, borderRadius: radius.toast, backgroundColor: colors['toast.bg'] }]}
    >
      <Text role="micro" tabular style={styles.room}>{`${total} / ${total}`}</Text>
      <AnimatedTextInput
        testID="video-seek-preview"
        editable={false}
        tabIndex={-1}
        maxFontSizeMultiplier={dynamicType.uiMaxScale}
        animatedProps={text}
        style={[
          StyleSheet.absoluteFill,
          styles.time,
          scaledType(typography('micro'), fontScale, dynamicType.uiMaxScale),
          { color: colors['toast.text'] },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  control: { alignSelf: 'stretch', marginHorizontal: VIDEO_SEEK_EDGE_GUARD },
  track: {
    position: 'absolute',
    left: 0,
    right: 0,
    borderRadius: radius.pill,
    overflow: 'hidden',
    backgroundColor: palette[VIDEO_SEEK_TRACK_PALETTE],
    pointerEvents: 'none',
  },
  edge: {
    position: 'absolute',
    left: -EDGE,
    right: -EDGE,
    borderRadius: radius.pill,
    pointerEvents: 'none',
  },
  /** Moves into the track from its left. */
  played: { height: '100%', left: '-100%' },
  thumb: {
    position: 'absolute',
    left: 0,
    width: THUMB + 2 * EDGE,
    height: THUMB + 2 * EDGE,
    borderRadius: THUMB / 2 + EDGE,
    borderWidth: EDGE,
    pointerEvents: 'none',
  },
  bubble: {
    position: 'absolute',
    alignSelf: 'center',
    paddingHorizontal: components.toast.paddingX,
    paddingVertical: components.toast.paddingY,
    pointerEvents: 'none',
  },
  /** Keeps the bubble as wide as its longest text. */
  room: { opacity: 0 },
  time: { padding: 0, textAlign: 'center', fontVariant: ['tabular-nums'] },
});
