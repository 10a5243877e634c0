import type { Insets } from 'react-native';
import type { RepeatMode } from '@/core/media/types';
import { minHitTarget } from '@/ui/theme';

/** The copyright line of the player. */
export const ZEN_BRAND_COPYRIGHT = '© 2026 Quillspire 静澜 · 原创冥想音乐';

export const REPEAT_LABELS: Record<RepeatMode, string> = {
  none: '循环',
  all: '循环，已开启列表循环',
  one: '循环，已开启单曲循环',
};

/** How much touch area a control of this size needs on each side, in order to be large enough for a finger. */
export function androidTouchSlop(width: number, height: number): Insets {
  const x = Math.ceil(Math.max(0, minHitTarget - width) / 2);
  const y = Math.ceil(Math.max(0, minHitTarget - height) / 2);
  return { top: y, bottom: y, left: x, right: x };
}
