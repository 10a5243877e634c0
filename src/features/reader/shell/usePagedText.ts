import { useLayoutEffect, useState } from 'react';
import { useFontScale } from '@/ui/hooks';
import { spacing } from '@/ui/theme';
import type { ReaderBlock } from '../engine/block';
import { readerMetricsKey } from '../engine/pagination/contentScale';
import { useReaderContentScale } from '../engine/pagination/useReaderContentScale';
import { useReaderPages } from '../engine/pagination/useReaderPages';
import type { ReadingPosition } from '../engine/progress/readingPosition';
import type { ReaderSettings } from '../engine/settings';

/** Above and below the text of a page. */
export const PAGE_PADDING = spacing[4];

interface PageSize {
  width: number;
  height: number;
}

/** The text as pages of the size that the screen leaves for them, and the one in view. */
export function usePagedText(
  blocks: ReaderBlock[],
  settings: ReaderSettings,
  opensAt: ReadingPosition | null,
) {
  const fontScale = useFontScale();
  const [size, setSize] = useState<PageSize | null>(null);
  const { fontSize, lineHeight, letterSpacing, pageWidth, fontId } = settings;
  const metrics = {
    width: size?.width ?? 0,
    height: size?.height ?? 0,
    fontSize,
    lineHeight,
    letterSpacing,
    pageWidth,
    fontScale,
  };
  const { scale, observe } = useReaderContentScale(readerMetricsKey({ ...metrics, fontId }));
  const { pages, index, positionOf, turnTo, goTo } = useReaderPages(blocks, {
    ...metrics,
    unitsPerLineScale: scale,
    pagePaddingVerticalPx: PAGE_PADDING,
    bottomSafetyPx: spacing[3],
    paragraphSpacingPx: spacing[4],
  });

  const isMeasured = size !== null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a text opens once, as soon as it has pages
  useLayoutEffect(() => {
    if (isMeasured && opensAt) goTo(opensAt);
  }, [isMeasured]);

  const count = pages.length;
  return {
    size,
    measure({ width, height }: PageSize) {
      if (width !== size?.width || height !== size.height) setSize({ width, height });
    },
    page: isMeasured ? pages[index] : undefined,
    index,
    count,
    position: positionOf(index),
    /** The position of the next or the last page, which is then in view; null where there is none. */
    turn(step: 1 | -1): ReadingPosition | null {
      if (!pages[index + step]) return null;
      turnTo(index + step);
      return positionOf(index + step);
    },
    goTo,
    observe,
  };
}
