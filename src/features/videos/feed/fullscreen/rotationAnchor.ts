/** The video that stays active while fullscreen opens or closes and the list changes its layout. */
export interface RotationAnchor {
  itemId: number;
  phase: 'entering' | 'fullscreen' | 'exiting';
  /** Whether the list was scrolled back to the video after fullscreen had closed. */
  reanchored: boolean;
}

interface VisibleRows extends Pick<RotationAnchor, 'phase' | 'reanchored'> {
  anchorVisible: boolean;
  otherVisible: boolean;
  /** Whether the list is at least as high as it is wide. */
  portrait: boolean;
  /** Whether the user drags the list. */
  userGesture: boolean;
}

/**
 * Decides about the anchor when the list reports its visible rows. "hold": the anchor is still needed. "release": it is
 * not. "release-and-follow": it is not, and the user has moved on to another video.
 */
export function decideRotationAnchorRelease({
  phase,
  reanchored,
  anchorVisible,
  otherVisible,
  portrait,
  userGesture,
}: VisibleRows): 'hold' | 'release' | 'release-and-follow' {
  if (phase !== 'exiting' || !portrait) return 'hold';
  if (anchorVisible) return 'release';
  return otherVisible && (userGesture || reanchored) ? 'release-and-follow' : 'hold';
}
