import { useMemo, useState } from 'react';
import { type LayoutChangeEvent, useWindowDimensions } from 'react-native';
import { VIDEO_ASPECT_RATIO } from '../stageGeometry';

/** Where the stage and its picture are, in points. */
export function useStageLayout(givenFrameTop?: number) {
  const { width, height } = useWindowDimensions();
  const [stage, setStage] = useState({ width: 0, height: 0 });
  const window = useMemo(() => ({ width, height }), [width, height]);

  const frameWidth = stage.width > 0 ? stage.width : width;
  const stageHeight = stage.height > 0 ? stage.height : height;
  const frameHeight = frameWidth / VIDEO_ASPECT_RATIO;
  return {
    stage,
    window,
    frameHeight,
    frameTop: givenFrameTop ?? Math.max(0, (stageHeight - frameHeight) / 2),
    onLayout({ nativeEvent: { layout } }: LayoutChangeEvent) {
      if (layout.width !== stage.width || layout.height !== stage.height) {
        setStage({ width: layout.width, height: layout.height });
      }
    },
  };
}

export type StageLayout = ReturnType<typeof useStageLayout>;
