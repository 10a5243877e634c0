/** The width of the screen edges that belong to the system's back gesture, in points. */
export interface ReaderEdgeReservation {
  left: number;
  right: number;
  /** Whether they are reserved on every page, or only on the first. */
  everyPage: boolean;
  /**
   * On the first page, a back swipe that starts within this width closes a reader that is shown over another screen; 0
   * turns this off.
   */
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

/** For Android. In the browser, the app behaves as on Android. */
export const READER_EDGE_RESERVATION = readerEdgeReservation('android');
