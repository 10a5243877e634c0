// What depends on the kind of phone. The app is made for Android first; the names of other systems get the other values.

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

/** How text is selected: who feels the long press, and how the invisible field behaves that carries the handles. */
export interface ReaderSelectionInteraction {
  longPressTarget: 'host-view' | 'nested-text';
  overlayEditable: boolean;
  overlayContextMenuHidden: boolean;
  overlayInk: string;
  overlayTextAlignVertical: 'top';
}

/** Faint enough not to be seen, and not so faint that the system leaves it undrawn. */
const OVERLAY_OPACITY = 1 / 255;

export function readerSelectionInteraction(platform: string): ReaderSelectionInteraction {
  const isAndroid = platform === 'android';
  return {
    longPressTarget: isAndroid ? 'host-view' : 'nested-text',
    overlayEditable: isAndroid,
    overlayContextMenuHidden: isAndroid,
    overlayInk: `rgba(0, 0, 0, ${OVERLAY_OPACITY})`,
    overlayTextAlignVertical: 'top',
  };
}

export const readerMinTouchTarget = (platform: string): number => (platform === 'android' ? 48 : 44);

export const READER_MIN_TOUCH_TARGET = readerMinTouchTarget('android');
export const READER_EDGE_RESERVATION = readerEdgeReservation('android');
export const READER_SELECTION_INTERACTION = readerSelectionInteraction('android');

/** What makes a control as large to the finger as `target`; nothing for one that is large enough. */
export function readerControlHitSlop(size: number, target: number) {
  const slop = Math.ceil((target - size) / 2);
  return slop > 0 ? { top: slop, bottom: slop, left: slop, right: slop } : undefined;
}

export const readerIconHitSlop = (size: number) => readerControlHitSlop(size, READER_MIN_TOUCH_TARGET);
