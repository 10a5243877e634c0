import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useTheme } from '@/ui/theme';
import { splitPlainTextPresentation } from '../engine/plainText';
import type { ReaderRangeSelection } from '../engine/rangeSelection';
import { chooseReaderSetting, useReaderSettings } from '../engine/readerSettingsStore';
import type { ReaderSelectionController } from '../excerpts/useReaderSelectionController';
import { ReaderPinchSurface } from '../page/ReaderPinchSurface';
import { HoldToSelect } from '../text/HoldToSelect';
import {
  ReaderRichInlineText,
  type ReaderTextHandle,
  type ReaderTextStyle,
} from '../text/ReaderRichInlineText';
import { rebaseReaderRangeSelection } from '../text/selectRange';

interface ReaderSizedBodyContentProps {
  text: string;
  selection: ReaderSelectionController;
  /** Shows what can be done with a selection under its paragraph. Left out, the host shows it elsewhere. */
  renderSelectionOverlay?: boolean;
}

/** A plain text inside a page that scrolls, in the reader's own size. Two fingers change it. */
export function ReaderSizedBodyContent({
  text,
  selection,
  renderSelectionOverlay = true,
}: ReaderSizedBodyContentProps) {
  const { colors, spacing } = useTheme();
  const [preview, setPreview] = useState<number | null>(null);
  const [selected, setSelected] = useState<number | null>(null);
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
  return (
    <ReaderPinchSurface
      fontSize={chosenSize}
      onPreview={setPreview}
      onCommit={chooseReaderSetting.fontSize}
      disabled={selection.selectionActive}
      style={{ gap: Math.max(lineHeight, spacing[4]) }}
    >
      {splitPlainTextPresentation(text).map((run, index) => (
        <View key={`${run.start}:${index === selected ? selection.selectionEpoch : ''}`}>
          <Paragraph
            text={run.text}
            start={run.start}
            textStyle={textStyle}
            selection={selection}
            isEnabled={preview === null}
            onSelected={() => setSelected(index)}
          />
          {renderSelectionOverlay && index === selected ? selection.overlay : null}
        </View>
      ))}
    </ReaderPinchSurface>
  );
}

interface ParagraphProps {
  text: string;
  /** Where it begins in the whole text. */
  start: number;
  textStyle: ReaderTextStyle;
  selection: ReaderSelectionController;
  isEnabled: boolean;
  onSelected: () => void;
}

function Paragraph({ text, start, textStyle, selection, isEnabled, onSelected }: ParagraphProps) {
  const { colors } = useTheme();
  const handle = useRef<ReaderTextHandle>(null);
  const inText = (act: (selection: ReaderRangeSelection) => void) => (range: ReaderRangeSelection) =>
    act(rebaseReaderRangeSelection(range, start));
  return (
    <HoldToSelect text={handle}>
      <ReaderRichInlineText
        ref={handle}
        inline={[{ text, style: 'plain' }]}
        textStyle={textStyle}
        selectionColor={colors['selection.bg']}
        selectionEnabled={isEnabled}
        onSelect={inText((range) => {
          onSelected();
          selection.select(range);
        })}
        onCopyParagraph={inText(selection.copyExact)}
        onSaveParagraph={selection.canSaveExcerpt ? inText(selection.saveExact) : undefined}
      />
    </HoldToSelect>
  );
}
