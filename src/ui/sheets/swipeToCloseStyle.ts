import type { ViewStyle } from 'react-native';

/** The style for a list's content, so that pulling it down moves the sheet. Phones need none. */
export const swipeToCloseStyle: ViewStyle = {};
