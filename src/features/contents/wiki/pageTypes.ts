import type { SurfaceLevel } from '@/ui/primitives';

const PAGE_TYPES: Record<string, { label: string; tint: SurfaceLevel }> = {
  concept: { label: '概念', tint: 'surface3.ai' },
  entity: { label: '条目', tint: 'surface3.cool' },
  synthesis: { label: '综合', tint: 'surface3.warm' },
};

/**
 * The label and colour for a type of wiki page. A type that this version does not know is shown as the server sent it.
 */
export const describePageType = (pageType: string) =>
  PAGE_TYPES[pageType] ?? { label: pageType, tint: 'surface3.cool' as const };
