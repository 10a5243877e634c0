import { router } from 'expo-router';
import { type ScreenId, screenRoute } from '@/core/navigation';

/** The segments of the contents tab. The bar shows those with a label. The scriptures can only be opened by links. */
export const CONTENTS_SEGMENTS = [
  { key: 'archive', label: '作品集', screenId: 'CONTENTS_ARCHIVE' },
  { key: 'wiki', label: '知识库', screenId: 'CONTENTS_WIKI' },
  { key: 'ebooks', label: '电子书', screenId: 'CONTENTS_EBOOKS' },
  { key: 'scriptures', label: null, screenId: 'CONTENTS_SCRIPTURES' },
  { key: 'notes', label: '摘录与笔记', screenId: 'CONTENTS_NOTES' },
] as const satisfies { key: string; label: string | null; screenId: ScreenId }[];

export type ContentsSegment = (typeof CONTENTS_SEGMENTS)[number];
export type ContentsSegmentKey = ContentsSegment['key'];

/** Replaces the current segment, so that the back button leads out of the tab instead of through earlier segments. */
export const goToSegment = ({ screenId }: ContentsSegment) => router.replace(screenRoute(screenId));
