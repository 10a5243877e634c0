import type { TextStyle } from 'react-native';

// Not `textWrap`, which would let a text of one line go on below.
export const balancedLines = { textWrapStyle: 'balance' } as TextStyle;
