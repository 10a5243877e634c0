import type { ReactNode } from 'react';
import type { NotesContextBundle, NotesContextItem } from '@/core/contract/records/noteQuestions';
import { Surface, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';

const previewText = ({ bodyPreview, body, excerpt, title }: NotesContextItem): string =>
  (bodyPreview ?? body ?? excerpt ?? title ?? '（这条内容无法预览）').replace(/\s+/g, ' ');

interface BundlePreviewProps {
  bundle: NotesContextBundle;
  /** Shown between the size of the bundle and its notes. */
  children: ReactNode;
}

/** Shows the text that will be sent to the assistant. */
export function BundlePreview({ bundle, children }: BundlePreviewProps) {
  const { itemCount, characterCount, redactedItemCount, items } = bundle;
  const redacted = redactedItemCount > 0 ? ` · ${redactedItemCount} 条已脱敏` : '';
  return (
    <>
      <Text role="caption" tone="secondary" tabular>
        {`${itemCount} 条摘录 · ${characterCount} 字${redacted}`}
      </Text>
      {children}
      {items.map((item, index) => (
        <Surface
          // biome-ignore lint/suspicious/noArrayIndexKey: the items have no IDs, and their order never changes
          key={index}
          level="surface"
          radius="card"
          style={{ padding: spacing.cardPadding }}
        >
          <Text numberOfLines={4}>{previewText(item)}</Text>
        </Surface>
      ))}
    </>
  );
}
