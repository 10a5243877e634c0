import { useStore } from 'zustand';
import { Poster } from '../Poster';
import type { Stage } from './createStage';
import { StableVideoSurface } from './StableVideoSurface';
import type { StageFullscreen } from './useStageFullscreen';

interface StagePictureProps extends Pick<StageFullscreen, 'isFullscreen' | 'rotation'> {
  stage: Stage;
  posterUri?: string | null;
}

/** The video, over its poster until there is something to see. */
export function StagePicture({ stage, posterUri, isFullscreen, rotation }: StagePictureProps) {
  const engine = useStore(stage.view, (view) => view.engine);
  const heir = useStore(stage.view, (view) => view.heir);
  const hasPicture = useStore(stage.view, (view) => view.hasPicture);
  return (
    <>
      {posterUri && !hasPicture && <Poster uri={posterUri} />}
      {/* The one that will take over draws its first picture under the one that is seen. */}
      {[heir, engine].map(
        (each) =>
          each && (
            <StableVideoSurface
              key={each.id}
              player={each.player}
              fullscreen={isFullscreen}
              rotation={rotation}
              moment={stage.view.getState}
            />
          ),
      )}
    </>
  );
}
