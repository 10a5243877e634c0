import { useLineHeight } from '@/ui/hooks';
import { hitTarget, spacing } from '@/ui/theme';
import { MIN_TOUCH_TARGET } from '../../player/stageGeometry';

interface RailHeight {
  height: number;
  hasSwatch: boolean;
  /** Its buttons need more than there is. */
  isOver: boolean;
}

/**
 * How much of a room the rail takes. Where there is too little for all of it, its swatch goes first: nothing makes room
 * for that.
 */
export function useRailHeight(buttons: number, room: number, roomAtFirst = room): RailHeight {
  const item = Math.max(MIN_TOUCH_TARGET, hitTarget.iconActionBar + useLineHeight('micro') + 2 * spacing[1]);
  const hasSwatch = (buttons + 1) * item <= roomAtFirst;
  const height = (buttons + Number(hasSwatch)) * item;
  return { hasSwatch, isOver: height > room, height: Math.max(0, Math.min(room, height)) };
}
