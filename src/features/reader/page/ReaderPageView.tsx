import { memo, type Ref, useImperativeHandle, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useFontScale } from '@/ui/hooks';
import { Text } from '@/ui/primitives';
import { scaledType } from '@/ui/primitives/scaledType';
import { ReaderCodeBlock } from '../blocks/ReaderCodeBlock';
import { ReaderDiagramBlock } from '../blocks/ReaderDiagramBlock';
import { ReaderImageBlock } from '../blocks/ReaderImageBlock';
import { ReaderTableBlock } from '../blocks/ReaderTableBlock';
import { isProse, type ReaderAtomicBlock, type ReaderProseBlock } from '../engine/block';
import type { ReaderPage } from '../engine/page';
import {
  READER_QUOTE_PADDING,
  READER_QUOTE_RULE,
  readerCodeType,
  readerMarkerWidth,
  readerProseType,
  readerTableType,
} from '../engine/pagination/blockLayout';
import type { ReaderRangeSelection } from '../engine/rangeSelection';
import { READER_CUSTOM_FONT_ID, READER_FONT_FAMILY } from '../engine/readerSettings';
import type { ReaderSettings } from '../engine/settings';
import { readerBlockAccessibilityText } from '../engine/spokenText';
import { ReaderRichInlineText, type ReaderTextStyle } from '../text/ReaderRichInlineText';
import { rebaseReaderRangeSelection } from '../text/selectRange';
import { createPageMap, type PageMap } from './pageMap';

export type ReaderTable = Extract<ReaderAtomicBlock, { kind: 'table' }>;

export interface ReaderPageHandle {
  /** Whether what lies under a point takes touches for itself: pictures, and what scrolls. */
  ownsTouchAt(x: number, y: number): boolean;
  /** Whether that scrolls from side to side, and so takes swipes too. */
  ownsSwipeAt(x: number, y: number): boolean;
  /** A finger rests there: selects the sentence under it, or opens the table. */
  hold(x: number, y: number): boolean;
}

type Typography = Pick<ReaderSettings, 'fontSize' | 'lineHeight' | 'letterSpacing' | 'alignment' | 'fontId'>;

export interface ReaderPageViewProps extends Typography {
  ref?: Ref<ReaderPageHandle>;
  page: ReaderPage;
  /** Of the column that holds the text, in points. */
  columnWidth: number;
  paddingVertical: number;
  ink: string;
  selectionColor: string;
  selectionEnabled: boolean;
  /** Only what is anchored in the text that excerpts are checked against can be selected. */
  requireMappedSelection: boolean;
  onSelect: (selection: ReaderRangeSelection) => void;
  onCopyParagraph: (selection: ReaderRangeSelection) => void;
  onSaveParagraph?: (selection: ReaderRangeSelection) => void;
  onOpenTable: (table: ReaderTable) => void;
  /** How tall all prose of the page has turned out, and the room that it was given. */
  onProseExtent: (height: number, room: number) => void;
}

/** One page. It is mounted anew when a selection has ended, which takes the system's own selection away. */
export const ReaderPageView = memo(function ReaderPageView({
  ref,
  page,
  columnWidth,
  paddingVertical,
  onOpenTable,
  onProseExtent,
  ...look
}: ReaderPageViewProps) {
  const [map] = useState(createPageMap);
  const { ink, fontSize, lineHeight, fontId, selectionEnabled, requireMappedSelection } = look;
  const canSelect = (block: { sourceScalarStart?: number }) =>
    !requireMappedSelection || block.sourceScalarStart !== undefined;
  const tableToOpen = (index: number) => {
    const block = page.items[index]?.block;
    return selectionEnabled && block?.kind === 'table' && canSelect(block) ? block : null;
  };

  useImperativeHandle(ref, () => ({
    ownsTouchAt: (x, y) => map.atomicAt(x, y) !== null,
    ownsSwipeAt: map.isWideAt,
    hold(x, y) {
      const atomic = map.atomicAt(x, y);
      if (atomic === null) return map.selectAt(x, y);
      const table = tableToOpen(atomic);
      if (table) onOpenTable(table);
      return table !== null;
    },
  }));

  const fontFamily = fontId === READER_CUSTOM_FONT_ID ? READER_FONT_FAMILY : undefined;
  if (page.items.length === 0) {
    return (
      <View style={[styles.column, { width: columnWidth, paddingVertical }]}>
        <Text color={ink} style={{ fontFamily, fontSize, lineHeight: Math.round(fontSize * lineHeight) }}>
          本文暂无正文。
        </Text>
      </View>
    );
  }

  function atomic(block: ReaderAtomicBlock, height: number, index: number) {
    const onOverflow = (overflows: boolean) => map.keepWidth(index, overflows);
    switch (block.kind) {
      case 'divider':
        return (
          <View
            accessibilityLabel={readerBlockAccessibilityText(block)}
            style={[styles.divider, { backgroundColor: ink }]}
          />
        );
      case 'code':
        return (
          <ReaderCodeBlock
            text={block.text}
            ink={ink}
            type={readerCodeType({ fontSize, lineHeight })}
            maxHeight={height}
            onOverflow={onOverflow}
          />
        );
      case 'image':
        return <ReaderImageBlock image={block.image} ink={ink} maxHeight={height} />;
      case 'mermaid':
        return (
          <ReaderDiagramBlock diagram={block.diagram} ink={ink} maxHeight={height} onOverflow={onOverflow} />
        );
      case 'table': {
        const table = tableToOpen(index);
        return (
          <ReaderTableBlock
            rows={block.rows}
            ink={ink}
            fontFamily={fontFamily}
            type={readerTableType({ fontSize, lineHeight })}
            maxHeight={height}
            onOverflow={onOverflow}
            onOpen={table ? () => onOpenTable(table) : undefined}
          />
        );
      }
    }
  }

  return (
    <View
      onLayout={({ nativeEvent }) => map.placeColumn(nativeEvent.layout)}
      style={[styles.column, { width: columnWidth, paddingVertical }]}
    >
      {page.items.map(({ block, start, begins, ends, gap, height }, index) => (
        <View
          key={start}
          style={{ marginTop: gap }}
          onLayout={({ nativeEvent }) => {
            const extent = map.placeBlock(index, isProse(block), nativeEvent.layout, page.items);
            if (extent !== null) onProseExtent(extent, page.proseRoom);
          }}
        >
          {isProse(block) ? (
            <Prose
              {...look}
              block={block}
              begins={begins}
              ends={ends}
              fontFamily={fontFamily}
              selectionEnabled={selectionEnabled && canSelect(block)}
              map={map}
              index={index}
            />
          ) : (
            atomic(block, height, index)
          )}
        </View>
      ))}
    </View>
  );
});

interface ProseProps
  extends Typography,
    Pick<
      ReaderPageViewProps,
      'ink' | 'selectionColor' | 'selectionEnabled' | 'onSelect' | 'onCopyParagraph' | 'onSaveParagraph'
    > {
  block: ReaderProseBlock;
  begins: boolean;
  ends: boolean;
  fontFamily?: string;
  map: PageMap;
  index: number;
}

function Prose({
  block,
  begins,
  ends,
  ink,
  selectionColor,
  selectionEnabled,
  fontFamily,
  fontSize,
  lineHeight,
  letterSpacing,
  alignment,
  onSelect,
  onCopyParagraph,
  onSaveParagraph,
  map,
  index,
}: ProseProps) {
  const fontScale = useFontScale();
  const type = readerProseType(block, { fontSize, lineHeight });
  const textStyle: ReaderTextStyle = {
    ...type,
    color: ink,
    fontFamily,
    letterSpacing: type.fontSize * letterSpacing,
    textAlign: block.kind === 'heading' ? 'left' : alignment,
  };
  const { sourceScalarStart = 0 } = block;
  const inSource = (act: (selection: ReaderRangeSelection) => void) => (selection: ReaderRangeSelection) =>
    act(rebaseReaderRangeSelection(selection, sourceScalarStart));
  const marker = block.kind === 'list-item' && block.marker;
  return (
    <View style={[styles.prose, block.kind === 'blockquote' && [styles.quote, { borderColor: ink }]]}>
      {marker ? (
        <Text
          aria-hidden
          style={[
            scaledType(textStyle, fontScale),
            { width: readerMarkerWidth(marker, fontSize * fontScale), textAlign: 'left' },
          ]}
        >
          {begins ? marker : ''}
        </Text>
      ) : null}
      <View style={styles.text} onLayout={({ nativeEvent }) => map.placeText(index, nativeEvent.layout)}>
        <ReaderRichInlineText
          ref={(text) => map.keepText(index, text)}
          inline={block.inline}
          textStyle={textStyle}
          selectionColor={selectionColor}
          selectionEnabled={selectionEnabled}
          goesOn={!ends}
          accessibilityLabel={readerBlockAccessibilityText(block)}
          onSelect={inSource(onSelect)}
          onCopyParagraph={inSource(onCopyParagraph)}
          onSaveParagraph={onSaveParagraph && selectionEnabled ? inSource(onSaveParagraph) : undefined}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  column: { flex: 1, alignSelf: 'center' },
  divider: { height: 1, opacity: 0.35 },
  prose: { flexDirection: 'row' },
  quote: { borderLeftWidth: READER_QUOTE_RULE, paddingLeft: READER_QUOTE_PADDING, opacity: 0.82 },
  text: { flex: 1 },
});
