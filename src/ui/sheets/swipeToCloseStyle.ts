import type { ViewStyle } from 'react-native';

/** For a list's content: lets a pull down through to the sheet. */
export const swipeToCloseStyle: ViewStyle = {};
