import type { StyleProp, TextStyle } from 'react-native';
import type { ReaderInlineSpan } from '../engine/block';
import type { SentenceRange } from './sentences';

export interface SelectionFieldProps {
  inline: readonly ReaderInlineSpan[];
  /** The style of the text below the field. */
  style: StyleProp<TextStyle>;
  /** The font size and line height of its spans. */
  type: { fontSize: number; lineHeight: number };
  color: string;
  /** In indices of the displayed text, see `shownText`. */
  selection: SentenceRange;
  onChange: (selection: SentenceRange) => void;
}
