import type { TextStyle } from 'react-native';

/**
 * Browsers keep the text in place that is at the top of a scrolled page, also inside a field. When that field is emptied,
 * the page would scroll by the height of its text.
 */
export const growsWithText = { fieldSizing: 'content', overflowAnchor: 'none' } as TextStyle;
