import { type Ref, useImperativeHandle, useState } from 'react';
import { Text, type TextStyle, View } from 'react-native';
import { useFontScale } from '@/ui/hooks';
import { ignoreLift } from '@/ui/primitives/longPress';
import { scaledType } from '@/ui/primitives/scaledType';
import type { ReaderInlineSpan } from '../engine/block';
import { readerInlineText } from '../engine/markup/inline';
import type { ReaderRangeSelection } from '../engine/rangeSelection';
import { canJustify } from './canJustify';
import { readerSelectionHighlightColor } from './highlightColor';
import { InlineRuns } from './InlineRuns';
import { SelectionField } from './SelectionField';
import { SelectionHandles } from './SelectionHandles';
import { readerRangeSelection } from './selectRange';
import { selectsByKey } from './selectsByKey';
import { cellRanges, type SentenceRange, sentenceAt, sentenceRanges, textOfSentences } from './sentences';
import { shownIndex, shownText, writtenIndex } from './shownText';
import { useTextHit } from './useTextHit';

export interface ReaderTextStyle {
  color: string;
  fontSize: number;
  lineHeight: number;
  fontWeight?: TextStyle['fontWeight'];
  fontFamily?: string;
  letterSpacing?: number;
  textAlign?: 'left' | 'justify';
}

export interface ReaderTextHandle {
  /** Selects the sentence under a point of the text. False when there is none to select. */
  selectAt(x: number, y: number): boolean;
  /** Leads a screen reader and the keyboard there. */
  takeFocus(): void;
}

export interface ReaderRichInlineTextProps {
  ref?: Ref<ReaderTextHandle>;
  inline: readonly ReaderInlineSpan[];
  /** All of a text of which only a part is drawn, and where that begins in it. Sentences are selected whole. */
  whole?: readonly ReaderInlineSpan[];
  from?: number;
  textStyle: ReaderTextStyle;
  selectionColor: string;
  selectionEnabled?: boolean;
  /** Another one than before takes the selection away. */
  selectionEpoch?: number;
  /** The text is a table, whose cells are selected one by one. */
  isTable?: boolean;
  isHeading?: boolean;
  /** What of the text is selected from the start. */
  initialSelection?: SentenceRange;
  /** The text goes on elsewhere, so its last line is a full one. */
  goesOn?: boolean;
  /** Hears of every selection, also while its ends are moved. */
  onSelect: (selection: ReaderRangeSelection) => void;
  /** Hears how far down the window a finger has selected. */
  onFinger?: (windowY: number) => void;
  onCopyParagraph?: (selection: ReaderRangeSelection) => void;
  onSaveParagraph?: (selection: ReaderRangeSelection) => void;
  accessibilityLabel?: string;
  testID?: string;
}

/**
 * The text of one block, with a selection that begins with a sentence and is widened by hand. Selections count from
 * the beginning of the whole text.
 */
export function ReaderRichInlineText({
  ref,
  inline,
  whole = inline,
  from = 0,
  textStyle,
  selectionColor,
  selectionEnabled = true,
  selectionEpoch = 0,
  isTable = false,
  isHeading = false,
  initialSelection,
  goesOn = false,
  onSelect,
  onFinger,
  onCopyParagraph,
  onSaveParagraph,
  accessibilityLabel,
  testID,
}: ReaderRichInlineTextProps) {
  const text = readerInlineText(inline);
  const wholeText = readerInlineText(whole);
  const [last, setLast] = useState({ range: initialSelection ?? null, epoch: selectionEpoch });
  const selected = last.epoch === selectionEpoch ? last.range : null;
  const { textProps, indexAt, placeOf, takeFocus } = useTextHit();
  const scale = useFontScale();
  const isFlush = textStyle.textAlign === 'justify' && canJustify(text);
  const base = [
    scaledType<ReaderTextStyle>({ ...textStyle, textAlign: isFlush ? 'justify' : 'left' }, scale),
    // A line of verse ends where it was written to end.
    isFlush && goesOn && !text.endsWith('\n') && FULL_LAST_LINE,
  ];

  function select(start: number, end: number) {
    setLast({ range: { start, end }, epoch: selectionEpoch });
    if (end > start) onSelect(readerRangeSelection(wholeText, start, end));
  }

  const inPart = (index: number) => Math.min(text.length, Math.max(0, index - from));
  const shown = selected && {
    start: shownIndex(inline, inPart(selected.start), 'start'),
    end: shownIndex(inline, inPart(selected.end), 'end'),
  };
  function change({ start, end }: SentenceRange) {
    if (!selected || !shown || (start === shown.start && end === shown.end)) return;
    // An end that was not moved may lie on another page.
    select(
      start === shown.start ? selected.start : from + writtenIndex(inline, start, 'start'),
      end === shown.end ? selected.end : from + writtenIndex(inline, end, 'end'),
    );
  }

  useImperativeHandle(ref, () => ({
    selectAt(x, y) {
      if (!selectionEnabled) return false;
      const sentences = (isTable ? cellRanges : sentenceRanges)(textOfSentences(whole));
      const sentence = sentenceAt(sentences, from + writtenIndex(inline, indexAt(x, y), 'start'));
      if (!sentence) return false;
      // What can be done with it may come up under the finger.
      ignoreLift();
      select(sentence.start, sentence.end);
      return true;
    },
    takeFocus,
  }));

  const highlight = readerSelectionHighlightColor(selectionColor);
  const withAll = (act?: (selection: ReaderRangeSelection) => void) =>
    act?.(readerRangeSelection(wholeText, 0, wholeText.length));
  return (
    <View testID={testID}>
      <Text
        {...textProps}
        // What is selected stands once more over it, and is heard there.
        aria-hidden={selected !== null}
        accessibilityRole={isHeading ? 'header' : undefined}
        accessibilityLabel={accessibilityLabel ?? text}
        accessibilityActions={[
          ...(onCopyParagraph ? [{ name: 'copy-paragraph', label: '复制此段' }] : []),
          ...(onSaveParagraph ? [{ name: 'save-paragraph-excerpt', label: '摘录此段' }] : []),
        ]}
        onAccessibilityAction={({ nativeEvent }) =>
          withAll(nativeEvent.actionName === 'copy-paragraph' ? onCopyParagraph : onSaveParagraph)
        }
        {...(selectionEnabled && !selected && selectsByKey(() => select(0, wholeText.length)))}
        selectable={false}
        textBreakStrategy="simple"
        style={base}
      >
        <InlineRuns
          inline={inline}
          fontSize={textStyle.fontSize}
          lineHeight={textStyle.lineHeight}
          codeColor={highlight}
        />
      </Text>
      {shown ? (
        <>
          <SelectionField
            inline={inline}
            style={base}
            type={textStyle}
            color={highlight}
            selection={shown}
            onChange={change}
          />
          <SelectionHandles
            text={shownText(inline)}
            selection={shown}
            color={textStyle.color}
            fontSize={textStyle.fontSize}
            indexAt={indexAt}
            placeOf={placeOf}
            onChange={change}
            onLeave={onFinger}
          />
        </>
      ) : null}
    </View>
  );
}

/** Only browsers know it. */
const FULL_LAST_LINE = { textAlignLast: 'justify' } as TextStyle;
