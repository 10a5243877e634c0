import type { TextStyle } from 'react-native';

export const balancedLines = { textWrap: 'balance' } as TextStyle;
