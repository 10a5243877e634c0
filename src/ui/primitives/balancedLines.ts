import type { TextStyle } from 'react-native';

/** On phones, `textBreakStrategy` does this. */
export const balancedLines: TextStyle = {};
