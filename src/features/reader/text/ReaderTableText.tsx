import { readerTableProjection } from '../engine/preparation/tableProjection';
import type { ReaderRangeSelection } from '../engine/rangeSelection';
import { SelectableText, type SelectableTextProps } from './SelectableText';
import { readerTableRangeSelection } from './tableSelection';

interface ReaderTableTextProps extends Omit<SelectableTextProps, 'inline'> {
  rows: string[][];
  /** The table's offset in the text in which the offsets of selections are counted. */
  sourceScalarStart?: number;
}

/** A table as running text. Its cells can be selected like sentences. */
export function ReaderTableText({
  rows,
  sourceScalarStart,
  onSelect,
  onCopyParagraph,
  onSaveParagraph,
  ...rest
}: ReaderTableTextProps) {
  const projection = readerTableProjection(rows);
  const mapped = (act: (selection: ReaderRangeSelection) => void) => (selection: ReaderRangeSelection) => {
    const inTable = readerTableRangeSelection(projection, selection, sourceScalarStart);
    if (inTable) act(inTable);
  };
  return (
    <SelectableText
      {...rest}
      isTable
      inline={projection.inline}
      onSelect={mapped(onSelect)}
      onCopyParagraph={onCopyParagraph && mapped(onCopyParagraph)}
      onSaveParagraph={onSaveParagraph && mapped(onSaveParagraph)}
    />
  );
}
