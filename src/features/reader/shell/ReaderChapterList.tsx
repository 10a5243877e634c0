import { FlashList } from '@shopify/flash-list';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { minHitTarget, useTheme } from '@/ui/theme';
import type { ReaderChapter } from './chapter';

interface ReaderChapterListProps {
  chapters: readonly ReaderChapter[];
  current: number | null;
  onSelect: (chapter: number) => void;
}

export function ReaderChapterList({ chapters, current, onSelect }: ReaderChapterListProps) {
  const { components, spacing } = useTheme();
  const rowHeight = Math.max(components.listItem.height, minHitTarget);
  return (
    <Surface level="surface" hairline="bottom" style={{ height: Math.min(5, chapters.length) * rowHeight }}>
      <FlashList
        data={chapters}
        extraData={current}
        keyExtractor={({ n }) => String(n)}
        // Shows the current chapter, with the previous one above it.
        initialScrollIndex={Math.max(0, chapters.findIndex(({ n }) => n === current) - 1)}
        renderItem={({ item: { n, heading }, index }) => (
          <Pressable44
            accessibilityLabel={`目录第 ${index + 1} 项 ${heading}`}
            aria-selected={n === current}
            onPress={() => onSelect(n)}
            style={{ minHeight: rowHeight, justifyContent: 'center', paddingHorizontal: spacing.pageMargin }}
          >
            <Text role="callout" tone={n === current ? 'link' : 'primary'} numberOfLines={1}>
              {`${index + 1}. ${heading}`}
            </Text>
          </Pressable44>
        )}
      />
    </Surface>
  );
}
