import type { TextStyle } from 'react-native';

// `textWrap` would also allow a single-line text to wrap.
export const balancedLines = { textWrapStyle: 'balance' } as TextStyle;
