import { useLineHeight } from '@/ui/hooks';
import { hitTarget, spacing } from '@/ui/theme';
import { MIN_TOUCH_TARGET } from '../../player/stageGeometry';

interface RailHeight {
  height: number;
  hasSwatch: boolean;
  /** Whether the buttons need more than the available height. */
  isOver: boolean;
}

/**
 * How much of the available height the actions need. If it is too small, the playlist's colour is left out first. The
 * video moves up for the buttons, but not for the colour: `roomAtFirst` is the height before it has moved.
 */
export function useRailHeight(buttons: number, room: number, roomAtFirst = room): RailHeight {
  const item = Math.max(MIN_TOUCH_TARGET, hitTarget.iconActionBar + useLineHeight('micro') + 2 * spacing[1]);
  const hasSwatch = (buttons + 1) * item <= roomAtFirst;
  const height = (buttons + Number(hasSwatch)) * item;
  return { hasSwatch, isOver: height > room, height: Math.max(0, Math.min(room, height)) };
}
