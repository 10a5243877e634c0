import type { ComponentProps } from 'react';
import { useStore } from 'zustand';
import { CaptionOverlay } from '../captions/CaptionOverlay';
import { type CaptionCue, cueAt } from '../captions/captions';
import type { Stage } from './createStage';

interface StageCaptionProps extends Omit<ComponentProps<typeof CaptionOverlay>, 'text'> {
  stage: Stage;
  cues: readonly CaptionCue[];
}

export function StageCaption({ stage, cues, ...rest }: StageCaptionProps) {
  const text = useStore(stage.view, ({ positionSec }) => cueAt(cues, positionSec)?.text);
  return text && <CaptionOverlay text={text} {...rest} />;
}
