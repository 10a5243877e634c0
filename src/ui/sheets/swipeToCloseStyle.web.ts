import type { ViewStyle } from 'react-native';

// A browser has to know before the touch in which directions it scrolls itself.
export const swipeToCloseStyle = { touchAction: 'pan-x pan-down' } as ViewStyle;
