import type { TextStyle } from 'react-native';

/** A phone does it by the text's break strategy. */
export const balancedLines: TextStyle = {};
