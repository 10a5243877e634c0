import type { TextStyle } from 'react-native';

/** A phone's field of several lines grows by itself. */
export const growsWithText: TextStyle = {};
