import type { ViewStyle } from 'react-native';
import type { EdgeInsets } from 'react-native-safe-area-context';

// A phone's screen always stays in portrait. In fullscreen, the video itself is rotated by 90 degrees, depending on how the
// phone is held. On a tablet, the screen may rotate, and then the video does not.

type QuarterTurn = 'clockwise' | 'counter-clockwise';
/** How the video is rotated in the window. */
export type ContentRotation = QuarterTurn | 'none';
/** Used until the phone has been rotated. */
export const DEFAULT_CONTENT_ROTATION: ContentRotation = 'counter-clockwise';

/**
 * How the phone is held: with its top to the right ("clockwise"), to the left ("counter-clockwise"), up ("upright"), or
 * in another way.
 */
export type DeviceTurn = QuarterTurn | 'upright' | 'unknown';

/**
 * The direction of gravity in m/s², along the axes of the window in portrait. In portrait, y is about −9.8. Rotated
 * clockwise, x is about 9.8.
 */
export interface GravitySample {
  x: number;
  y: number;
}

export const LANDSCAPE_GRAVITY_THRESHOLD = 7;
export const PORTRAIT_GRAVITY_THRESHOLD = 7;

export function deviceTurnFromGravity({ x, y }: GravitySample): DeviceTurn {
  if (x >= LANDSCAPE_GRAVITY_THRESHOLD) return 'clockwise';
  if (x <= -LANDSCAPE_GRAVITY_THRESHOLD) return 'counter-clockwise';
  return y <= -PORTRAIT_GRAVITY_THRESHOLD ? 'upright' : 'unknown';
}

/** The video is rotated against the phone, so that it is upright for the user. */
export function contentRotationForTurn(
  turn: DeviceTurn,
  fallback: ContentRotation = DEFAULT_CONTENT_ROTATION,
): ContentRotation {
  if (turn === 'clockwise') return 'counter-clockwise';
  return turn === 'counter-clockwise' ? 'clockwise' : fallback;
}

export type SensorFullscreenDecision =
  { kind: 'enter' | 'rotate'; rotation: ContentRotation } | { kind: 'none' | 'exit' | 'portrait' };

/**
 * Armed once the phone was held in landscape. Only then does portrait close fullscreen. Otherwise it would close right
 * after the user has opened it with a button.
 */
export interface RotationSensorState {
  armed: boolean;
}

interface SensorReading {
  turn: DeviceTurn;
  /** Whether fullscreen is open, and how its video is rotated. */
  fullscreen: boolean;
  rotation: ContentRotation;
  /** Whether the user has closed fullscreen with a button, and has not held the phone in portrait since. */
  overridden: boolean;
  state: RotationSensorState;
}

/** Decides what a reading of the gravity sensor changes in fullscreen. */
export function decideSensorFullscreen({ turn, fullscreen, rotation, overridden, state }: SensorReading): {
  decision: SensorFullscreenDecision;
  state: RotationSensorState;
} {
  const noChange = { decision: { kind: 'none' }, state } as const;
  if (turn === 'unknown') return noChange;
  if (turn === 'upright') {
    if (!fullscreen)
      return overridden ? { decision: { kind: 'portrait' }, state: { armed: false } } : noChange;
    return state.armed ? { decision: { kind: 'exit' }, state: { armed: false } } : noChange;
  }
  if (!fullscreen && overridden) return noChange;
  const next = contentRotationForTurn(turn);
  const armed = { armed: true };
  if (!fullscreen) return { decision: { kind: 'enter', rotation: next }, state: armed };
  return {
    decision: next === rotation ? { kind: 'none' } : { kind: 'rotate', rotation: next },
    state: armed,
  };
}

/** Android's default surface does not rotate with its parents. */
export const videoSurfaceType = () => 'textureView' as const;

export const DEGREES: Record<ContentRotation, number> = { none: 0, clockwise: 90, 'counter-clockwise': -90 };

interface Size {
  width: number;
  height: number;
}

/** In a window that is wider than high, as on a tablet, the video is not rotated. A portrait video never is. */
export const rotationIn = (
  { width, height }: Size,
  rotation: ContentRotation,
  isPortraitVideo = false,
): ContentRotation => (isPortraitVideo || width > height ? 'none' : rotation);

/** The size that the rotated content has in its container. */
export const rotatedSize = ({ width, height }: Size, rotation: ContentRotation): Size =>
  rotation === 'none' ? { width, height } : { width: height, height: width };

export function rotatedStageStyle({
  container,
  window,
  rotation,
}: {
  /** The size of the parent, or 0 until it has been measured. */
  container: Size;
  window: Size;
  rotation: ContentRotation;
}): ViewStyle {
  const box = container.width > 0 && container.height > 0 ? container : window;
  const { width, height } = rotatedSize(box, rotation);
  return {
    position: 'absolute',
    width,
    height,
    left: (box.width - width) / 2,
    top: (box.height - height) / 2,
    transform: [{ rotate: `${DEGREES[rotation]}deg` }],
  };
}

/** The screen's insets from the point of view of the rotated content. */
export function rotatedInsets(insets: EdgeInsets, rotation: ContentRotation): EdgeInsets {
  const { top, right, bottom, left } = insets;
  if (rotation === 'none') return insets;
  return rotation === 'clockwise'
    ? { top: right, right: bottom, bottom: left, left: top }
    : { top: left, right: top, bottom: right, left: bottom };
}

/** Distances in points, speeds in points per millisecond. */
export interface Drag {
  dx: number;
  dy: number;
  vx: number;
  vy: number;
}

/** Converts a drag on the screen to the directions that the user of the rotated content sees. */
export const rotateGestureToLayer = (drag: Drag, rotation: ContentRotation): Drag => {
  'worklet';
  const { dx, dy, vx, vy } = drag;
  if (rotation === 'none') return drag;
  return rotation === 'clockwise'
    ? { dx: dy, dy: -dx, vx: vy, vy: -vx }
    : { dx: -dy, dy: dx, vx: -vy, vy: vx };
};
