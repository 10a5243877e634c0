// What depends on the kind of phone. The app is made for Android first; the names of other systems get the
// other values.

/** How much of each edge of the screen belongs to the system's own back gesture, in points. */
export interface ReaderEdgeReservation {
  left: number;
  right: number;
  /** Whether it holds on every page, or on the first only. */
  everyPage: boolean;
  /** Where on the first page a swipe back closes a reader that lies over another screen; 0 for nowhere. */
  edgeCloseWidth: number;
}

export const READER_ANDROID_SYSTEM_BACK_EDGE_WIDTH = 24;
export const READER_IOS_BEZEL_WIDTH = 24;

export function readerEdgeReservation(platform: string): ReaderEdgeReservation {
  if (platform === 'android') {
    const width = READER_ANDROID_SYSTEM_BACK_EDGE_WIDTH;
    return { left: width, right: width, everyPage: true, edgeCloseWidth: 0 };
  }
  const width = platform === 'ios' ? READER_IOS_BEZEL_WIDTH : 0;
  return { left: width, right: 0, everyPage: false, edgeCloseWidth: width };
}

export const READER_EDGE_RESERVATION = readerEdgeReservation('android');
