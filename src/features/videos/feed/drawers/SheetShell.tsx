import { BottomSheet, type BottomSheetProps } from '@/ui/sheets/BottomSheet';
import type { ContentRotation } from '../../player/rotation/gravityRotation';
import { SidePanel } from './SidePanel';

interface SheetShellProps extends BottomSheetProps {
  /** Shows a side panel in the fullscreen video instead of a bottom sheet. The panel has the video's `rotation`. */
  inline?: boolean;
  rotation?: ContentRotation;
}

/** The frame of the feed's drawers: a bottom sheet on the page, or a side panel in fullscreen. */
export function SheetShell({ inline = false, rotation, contentPulls, ...frame }: SheetShellProps) {
  return inline ? (
    <SidePanel {...frame} rotation={rotation} />
  ) : (
    <BottomSheet {...frame} contentPulls={contentPulls} />
  );
}
