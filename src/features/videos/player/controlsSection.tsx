import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Gradient } from '@/ui/gallery/Gradient';
import type { GallerySection } from '@/ui/gallery/section';
import { palette, spacing, useTheme } from '@/ui/theme';
import { CaptionChip } from './captions/CaptionChip';
import { CaptionOverlay } from './captions/CaptionOverlay';
import { CAPTION_SHARE } from './captions/captionPlace';
import { type CaptionLanguage, nextCaptionLanguage } from './captions/captions';
import { FullscreenRotationSensor } from './rotation/FullscreenRotationSensor';
import { DEFAULT_CONTENT_ROTATION, rotatedStageStyle } from './rotation/gravityRotation';
import { videoSeekArea } from './seek/seekControl';
import { VideoSeekControl } from './seek/VideoSeekControl';
import { calculateFeedGeometry, MIN_TOUCH_TARGET } from './stageGeometry';
import { TransportControls } from './TransportControls';

const CAPTIONS = {
  'zh-Hans': '先坐下来，\n听一听窗外的雨。',
  en: 'Sit down first,\nand listen to the rain.',
};
const DURATION_SEC = 3725;

function useSamplePlayer() {
  const [positionSec, seekTo] = useState(1310);
  const [language, setLanguage] = useState<CaptionLanguage | null>('zh-Hans');
  const [playing, setPlaying] = useState(false);
  return {
    seek: { positionSec, durationSec: DURATION_SEC, onCommit: seekTo },
    chip: { language, onPress: () => setLanguage(nextCaptionLanguage(language)) },
    transport: { playing, onToggle: () => setPlaying(!playing), onNext: () => seekTo(0) },
    caption: language && CAPTIONS[language],
  };
}

const SampleVideo = () => (
  <Gradient
    colors={[palette.windstorm, palette['last-straw'], palette.noir]}
    style={StyleSheet.absoluteFill}
  />
);

/** The player's controls on a page of the feed and, rotated, in fullscreen. */
function Content() {
  const { colors, typography } = useTheme();
  const { width } = useWindowDimensions();
  const page = { width: Math.min(width, 430), height: 720 };
  const { frameTop, frameHeight, captionTop } = calculateFeedGeometry(page.width, page.height, spacing[1]);
  const { lineHeight } = typography('callout');
  const area = videoSeekArea({
    frameTop,
    frameHeight,
    captionTop,
    captionLineHeight: lineHeight,
    minTouchTarget: MIN_TOUCH_TARGET,
  });
  const onPage = useSamplePlayer();
  const inFullscreen = useSamplePlayer();
  const [rotation, setRotation] = useState(DEFAULT_CONTENT_ROTATION);
  const stage = [page, { marginHorizontal: -spacing.pageMargin, backgroundColor: colors['bg.canvas'] }];
  return (
    <>
      <View style={stage}>
        <View style={{ position: 'absolute', top: frameTop, width: page.width, height: frameHeight }}>
          <SampleVideo />
          <TransportControls idPrefix="gallery" {...onPage.transport} />
        </View>
        <View style={{ position: 'absolute', top: area.top, left: 0, right: 0 }}>
          <VideoSeekControl {...onPage.seek} areaHeight={area.height} trackBottom={area.trackBottom} />
        </View>
        <CaptionChip {...onPage.chip} top={frameTop - 48} />
        {onPage.caption ? (
          <CaptionOverlay
            testID="gallery-line"
            text={onPage.caption}
            places={[
              {
                top: captionTop,
                left: spacing[4],
                right: spacing[4],
                width: page.width - 2 * spacing[4],
                height: page.height - captionTop,
              },
            ]}
          />
        ) : null}
      </View>
      <FullscreenRotationSensor
        fullscreen
        rotation={rotation}
        onEnter={setRotation}
        onRotate={setRotation}
        onExit={() => setRotation(DEFAULT_CONTENT_ROTATION)}
      />
      <View style={stage}>
        <View testID="gallery-turned" style={rotatedStageStyle({ container: page, window: page, rotation })}>
          <SampleVideo />
          <TransportControls
            idPrefix="gallery-fullscreen"
            {...inFullscreen.transport}
            onPrevious={inFullscreen.transport.onNext}
          />
          <View style={{ position: 'absolute', left: 0, right: 0, bottom: 0 }}>
            <VideoSeekControl {...inFullscreen.seek} trackBottom={spacing[3]} rotation={rotation} />
          </View>
          <CaptionChip {...inFullscreen.chip} />
          {inFullscreen.caption ? (
            <CaptionOverlay
              testID="gallery-fullscreen-line"
              text={inFullscreen.caption}
              places={[
                {
                  bottom: 24,
                  left: spacing[6],
                  right: spacing[6],
                  width: page.height - 2 * spacing[6],
                  height: page.width * CAPTION_SHARE,
                },
              ]}
            />
          ) : null}
        </View>
      </View>
    </>
  );
}

export const playerControls: GallerySection = { title: 'Player', Content };
