import { router } from 'expo-router';
import { type ScreenId, screenRoute } from '@/core/navigation';

/** The parts of the contents tab. The bar shows those with a label; the scriptures are reached by links only. */
export const CONTENTS_SEGMENTS = [
  { key: 'archive', label: '作品集', screenId: 'CONTENTS_ARCHIVE' },
  { key: 'wiki', label: '知识库', screenId: 'CONTENTS_WIKI' },
  { key: 'ebooks', label: '电子书', screenId: 'CONTENTS_EBOOKS' },
  { key: 'scriptures', label: null, screenId: 'CONTENTS_SCRIPTURES' },
  { key: 'notes', label: '摘录与笔记', screenId: 'CONTENTS_NOTES' },
] as const satisfies { key: string; label: string | null; screenId: ScreenId }[];

export type ContentsSegment = (typeof CONTENTS_SEGMENTS)[number];
export type ContentsSegmentKey = ContentsSegment['key'];

/** One takes the place of the other: the way back leads out of the tab, not through what was looked at in it. */
export const goToSegment = ({ screenId }: ContentsSegment) => router.replace(screenRoute(screenId));
