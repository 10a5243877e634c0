import type { SurfaceLevel } from '@/ui/primitives';

const PAGE_TYPES: Record<string, { label: string; tint: SurfaceLevel }> = {
  concept: { label: '概念', tint: 'surface3.ai' },
  entity: { label: '条目', tint: 'surface3.cool' },
  synthesis: { label: '综合', tint: 'surface3.warm' },
};

/** How the kind of a wiki page reads. One that is newer than this app goes by its own name. */
export const describePageType = (pageType: string) =>
  PAGE_TYPES[pageType] ?? { label: pageType, tint: 'surface3.cool' as const };
