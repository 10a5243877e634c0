import type { StyleProp, TextStyle } from 'react-native';

export interface SelectionFieldProps {
  text: string;
  /** Of the text that it lies over. */
  style: StyleProp<TextStyle>;
  color: string;
  selection: { start: number; end: number };
  onChange: (selection: { start: number; end: number }) => void;
}
