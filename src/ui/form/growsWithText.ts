import type { TextStyle } from 'react-native';

/** On phones, a multiline field grows by itself. */
export const growsWithText: TextStyle = {};
