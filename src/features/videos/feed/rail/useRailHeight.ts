import { useLineHeight } from '@/ui/hooks';
import { hitTarget, spacing } from '@/ui/theme';
import { MIN_TOUCH_TARGET } from '../../player/stageGeometry';

/** How much of a room the rail needs. Where there is too little for all of it, its swatch goes first. */
export function useRailHeight(buttons: number, room: number): { height: number; hasSwatch: boolean } {
  const item = Math.max(MIN_TOUCH_TARGET, hitTarget.iconActionBar + useLineHeight('micro') + 2 * spacing[1]);
  const hasSwatch = (buttons + 1) * item <= room;
  return { hasSwatch, height: Math.max(0, Math.min(room, (buttons + Number(hasSwatch)) * item)) };
}
