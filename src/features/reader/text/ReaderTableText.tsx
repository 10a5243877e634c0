import { useRef } from 'react';
import { readerTableProjection } from '../engine/preparation/tableProjection';
import type { ReaderRangeSelection } from '../engine/rangeSelection';
import { HoldToSelect } from './HoldToSelect';
import {
  ReaderRichInlineText,
  type ReaderRichInlineTextProps,
  type ReaderTextHandle,
} from './ReaderRichInlineText';
import { readerTableRangeSelection } from './tableSelection';

interface ReaderTableTextProps extends Omit<ReaderRichInlineTextProps, 'ref' | 'inline'> {
  rows: string[][];
  /** Where the table begins in the text that selections count in. */
  sourceScalarStart?: number;
}

/** A table as one running text, whose cells can be selected like sentences. */
export function ReaderTableText({
  rows,
  sourceScalarStart,
  onSelect,
  onCopyParagraph,
  onSaveParagraph,
  ...rest
}: ReaderTableTextProps) {
  const text = useRef<ReaderTextHandle>(null);
  const projection = readerTableProjection(rows);
  const mapped = (act: (selection: ReaderRangeSelection) => void) => (selection: ReaderRangeSelection) => {
    const inTable = readerTableRangeSelection(projection, selection, sourceScalarStart);
    if (inTable) act(inTable);
  };
  return (
    <HoldToSelect text={text}>
      <ReaderRichInlineText
        {...rest}
        ref={text}
        inline={projection.inline}
        onSelect={mapped(onSelect)}
        onCopyParagraph={onCopyParagraph && mapped(onCopyParagraph)}
        onSaveParagraph={onSaveParagraph && mapped(onSaveParagraph)}
      />
    </HoldToSelect>
  );
}
