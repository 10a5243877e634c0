import type { StyleProp, TextStyle } from 'react-native';
import type { ReaderInlineSpan } from '../engine/block';
import type { SentenceRange } from './sentences';

export interface SelectionFieldProps {
  inline: readonly ReaderInlineSpan[];
  style: StyleProp<TextStyle>;
  type: { fontSize: number; lineHeight: number };
  color: string;
  /** In indices of the displayed text, see `shownText`. */
  selection: SentenceRange;
  onChange: (selection: SentenceRange) => void;
}
