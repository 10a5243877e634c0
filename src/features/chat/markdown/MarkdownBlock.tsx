import { Fragment, memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Surface, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';
import type { SafeMarkdownInline } from './inline';
import { type LinkWays, MarkdownLink } from './MarkdownLink';
import type { ListItem, SafeMarkdownBlock } from './safeMarkdown';

interface MarkdownBlockProps extends LinkWays {
  block: SafeMarkdownBlock;
  /** Screen readers read this instead of the block's text. */
  label?: string;
  selectable?: boolean;
}

export const MarkdownBlock = memo(function MarkdownBlock({
  block,
  label,
  selectable,
  ...ways
}: MarkdownBlockProps) {
  if (block.kind === 'code') {
    return (
      <Surface level="surface" radius="card" style={styles.code}>
        <Text role="caption" selectable={selectable} accessibilityLabel={label}>
          {block.value}
        </Text>
      </Surface>
    );
  }
  if (block.kind === 'paragraph') {
    return (
      <Text selectable={selectable} accessibilityLabel={label}>
        <Words inline={block.inline} {...ways} />
      </Text>
    );
  }
  return (
    <View accessibilityLabel={label} style={styles.list}>
      {block.items.map((item, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: items are identified by their position
        <Item key={index} item={item} selectable={selectable} {...ways} />
      ))}
    </View>
  );
});

/** Memoised, because a reply may be one long list of which only the last item grows. */
const Item = memo(function Item({
  item: { marker, inline },
  selectable,
  ...ways
}: LinkWays & { item: ListItem; selectable?: boolean }) {
  return (
    <View style={styles.item}>
      <Text style={styles.marker}>{marker}</Text>
      <Text selectable={selectable} style={styles.words}>
        <Words inline={inline} {...ways} />
      </Text>
    </View>
  );
});

function Words({ inline, ...ways }: LinkWays & { inline: SafeMarkdownInline[] }) {
  return inline.map((piece, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: pieces are identified by their position
    <Fragment key={index}>
      {piece.kind === 'link' ? (
        <MarkdownLink {...piece} {...ways} />
      ) : piece.kind === 'emphasis' ? (
        <Text role="headline">{piece.value}</Text>
      ) : piece.kind === 'code' ? (
        <Text role="caption" tone="secondary">
          {piece.value}
        </Text>
      ) : (
        piece.value
      )}
    </Fragment>
  ));
}

const styles = StyleSheet.create({
  code: { padding: spacing[2] },
  list: { gap: spacing[1] },
  item: { flexDirection: 'row' },
  // Two digits in large text need more.
  marker: { minWidth: 28, paddingRight: spacing[1] },
  words: { flex: 1 },
});
