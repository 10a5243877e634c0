import type { ViewStyle } from 'react-native';

// A browser must know before the touch which ways of scrolling are its own.
export const swipeToCloseStyle = { touchAction: 'pan-x pan-down' } as ViewStyle;
