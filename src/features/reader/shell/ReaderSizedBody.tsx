import { FlashList } from '@shopify/flash-list';
import { type ReactElement, useState } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { skipScalars } from '@/core/content/unicodeLength';
import { useBottomInset } from '@/ui/hooks';
import { useTheme } from '@/ui/theme';
import { splitPlainTextPresentation } from '../engine/plainText';
import type { ReaderRangeSelection } from '../engine/rangeSelection';
import { chooseReaderSetting, useReaderSettings } from '../engine/readerSettingsStore';
import type { ReaderSelectionController } from '../excerpts/useReaderSelectionController';
import { ReaderPinchSurface } from '../page/ReaderPinchSurface';
import type { ReaderTextStyle } from '../text/ReaderRichInlineText';
import { SelectableText } from '../text/SelectableText';
import { rebaseReaderRangeSelection } from '../text/selectRange';
import { useStableScrollPosition } from './useStableScrollPosition';

type Run = ReturnType<typeof splitPlainTextPresentation>[number];

interface ReaderSizedBodyProps {
  text: string;
  /** The calling component has to show `selection.overlay`. */
  selection: ReaderSelectionController;
  /** Called with the y position in the window of a touch that has changed the selection. */
  onSelectionTouch: (windowY: number) => void;
  /** Shown above and below the text, and scrolled with it. */
  header?: ReactElement;
  footer?: ReactElement;
}

/** A scroll view whose gesture can be combined with others. */
function createScroller() {
  const scrolling = Gesture.Native();
  const renderScroller = (props: ScrollViewProps) => (
    <GestureDetector gesture={scrolling}>
      <ScrollView
        {...props}
        // The list renders new rows at these events.
        scrollEventThrottle={16}
      />
    </GestureDetector>
  );
  return { scrolling, renderScroller };
}

/** A plain text that scrolls, in the text size of the reader. The user can change the size with two fingers. */
export function ReaderSizedBody({ text, selection, onSelectionTouch, header, footer }: ReaderSizedBodyProps) {
  const { colors, spacing } = useTheme();
  const inset = useBottomInset();
  const [preview, setPreview] = useState<number | null>(null);
  const chosenSize = useReaderSettings((settings) => settings.fontSize);
  const ratio = useReaderSettings((settings) => settings.lineHeight);
  const fontSize = preview ?? chosenSize;
  const lineHeight = Math.round(fontSize * ratio);
  const textStyle: ReaderTextStyle = {
    color: colors['text.primary'],
    fontSize,
    lineHeight,
    textAlign: 'justify',
  };
  const isEnabled = preview === null;
  const stableScrollProps = useStableScrollPosition<Run>(fontSize, lineHeight);
  const [{ scrolling, renderScroller }] = useState(createScroller);
  return (
    <ReaderPinchSurface
      fontSize={chosenSize}
      onPreview={setPreview}
      onCommit={chooseReaderSetting.fontSize}
      onBackground={selection.dismiss}
      disabled={selection.selectionActive}
      scrolling={scrolling}
      style={{ flex: 1 }}
    >
      <FlashList
        {...stableScrollProps}
        renderScrollComponent={renderScroller}
        data={splitPlainTextPresentation(text)}
        keyExtractor={({ start }) => String(start)}
        extraData={[textStyle, selection, isEnabled]}
        renderItem={({ item: run }) => (
          <Paragraph
            // The list reuses its rows. The key resets the state of the previous paragraph.
            key={run.start}
            run={run}
            textStyle={textStyle}
            selection={selection}
            isEnabled={isEnabled}
            onSelectionTouch={onSelectionTouch}
          />
        )}
        ItemSeparatorComponent={() => (
          // The handles of a selection extend into the gap, and have to receive touches there.
          <View style={{ height: Math.max(lineHeight, spacing[4]), pointerEvents: 'none' }} />
        )}
        ListHeaderComponent={header}
        ListFooterComponent={footer}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ padding: spacing.pageMargin, paddingBottom: inset + spacing[10] }}
      />
    </ReaderPinchSurface>
  );
}

interface ParagraphProps {
  run: Run;
  textStyle: ReaderTextStyle;
  selection: ReaderSelectionController;
  isEnabled: boolean;
  onSelectionTouch: (windowY: number) => void;
}

/** The selection as indices in one paragraph; undefined when it starts in another one. */
function rangeIn({ text, start, end }: Run, selection: ReaderRangeSelection | null) {
  if (!selection || selection.start < start || selection.start >= end) return undefined;
  const from = skipScalars(text, 0, selection.start - start);
  return { start: from, end: from + selection.exact.length };
}

function Paragraph({ run, textStyle, selection, isEnabled, onSelectionTouch }: ParagraphProps) {
  const { colors } = useTheme();
  const range = rangeIn(run, selection.selection);
  const isSelected = range !== undefined;
  const inText = (act: (selection: ReaderRangeSelection) => void) => (inRun: ReaderRangeSelection) =>
    act(rebaseReaderRangeSelection(inRun, run.start));
  return (
    <SelectableText
      inline={[{ text: run.text, style: 'plain' }]}
      textStyle={textStyle}
      selectionColor={colors['selection.bg']}
      selectionEnabled={isEnabled}
      isSelected={isSelected}
      // Restores the selection when the paragraph is mounted again, after scrolling or in a changed text.
      initialSelection={range}
      onTap={selection.selectionActive && !isSelected ? selection.dismiss : undefined}
      onSelect={inText(selection.select)}
      onSelectionTouch={onSelectionTouch}
      onCopyParagraph={inText(selection.copyExact)}
      onSaveParagraph={selection.canSaveExcerpt ? inText(selection.saveExact) : undefined}
    />
  );
}
