import type { ViewStyle } from 'react-native';
import type { EdgeInsets } from 'react-native-safe-area-context';

// The screen of a phone stays upright. A fullscreen video turns its picture by a quarter, the way the device is held.

type QuarterTurn = 'clockwise' | 'counter-clockwise';
/** How the picture is turned in its window. */
export type ContentRotation = QuarterTurn | 'none';
/** Used before the device was ever turned. */
export const DEFAULT_CONTENT_ROTATION: ContentRotation = 'counter-clockwise';

/** How the device is held: its top to the right, to the left, up, or none of these. */
export type DeviceTurn = QuarterTurn | 'upright' | 'unknown';

/**
 * Where down is, in m/s² along the axes of the upright window: held upright y is near −9.8, turned clockwise
 * x is near 9.8.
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

/** The picture turns against the device, so that it stands upright for the viewer. */
export function contentRotationForTurn(
  turn: DeviceTurn,
  fallback: ContentRotation = DEFAULT_CONTENT_ROTATION,
): ContentRotation {
  if (turn === 'clockwise') return 'counter-clockwise';
  return turn === 'counter-clockwise' ? 'clockwise' : fallback;
}

export type SensorFullscreenDecision =
  { kind: 'enter' | 'rotate'; rotation: ContentRotation } | { kind: 'none' | 'exit' | 'portrait' };

/** Armed by a device held sideways. Without that, holding it upright does not end a fullscreen that a button began. */
export interface RotationSensorState {
  armed: boolean;
}

interface SensorReading {
  turn: DeviceTurn;
  /** Whether fullscreen is open, and how its picture is turned. */
  fullscreen: boolean;
  rotation: ContentRotation;
  /** Whether the user has left fullscreen by hand, and has not held the device upright since. */
  overridden: boolean;
  state: RotationSensorState;
}

/** What one reading of the gravity sensor means for fullscreen. */
export function decideSensorFullscreen({ turn, fullscreen, rotation, overridden, state }: SensorReading): {
  decision: SensorFullscreenDecision;
  state: RotationSensorState;
} {
  const nothing = { decision: { kind: 'none' }, state } as const;
  if (turn === 'unknown') return nothing;
  if (turn === 'upright') {
    if (!fullscreen) return overridden ? { decision: { kind: 'portrait' }, state } : nothing;
    return state.armed ? { decision: { kind: 'exit' }, state: { armed: false } } : nothing;
  }
  if (!fullscreen && overridden) return nothing;
  const next = contentRotationForTurn(turn);
  const armed = { armed: true };
  if (!fullscreen) return { decision: { kind: 'enter', rotation: next }, state: armed };
  return {
    decision: next === rotation ? { kind: 'none' } : { kind: 'rotate', rotation: next },
    state: armed,
  };
}

/** Android's default surface does not turn with its parents. */
export const videoSurfaceType = () => 'textureView' as const;

export const DEGREES: Record<ContentRotation, number> = { none: 0, clockwise: 90, 'counter-clockwise': -90 };

interface Size {
  width: number;
  height: number;
}

/** A window that is wide already, as on a tablet, shows the picture as it is. An upright film stands upright in any. */
export const rotationIn = (
  { width, height }: Size,
  rotation: ContentRotation,
  isUpright = false,
): ContentRotation => (isUpright || width > height ? 'none' : rotation);

/** What the turned content has of its container. */
export const turnedSize = ({ width, height }: Size, rotation: ContentRotation): Size =>
  rotation === 'none' ? { width, height } : { width: height, height: width };

/** The box of the turned content, centred on its container. */
export function rotatedStageStyle({
  container,
  window,
  rotation,
}: {
  /** Where the video stands. Its sides are 0 until it is laid out. */
  container: Size;
  window: Size;
  rotation: ContentRotation;
}): ViewStyle {
  const box = container.width > 0 && container.height > 0 ? container : window;
  const { width, height } = turnedSize(box, rotation);
  return {
    position: 'absolute',
    width,
    height,
    left: (box.width - width) / 2,
    top: (box.height - height) / 2,
    transform: [{ rotate: `${DEGREES[rotation]}deg` }],
  };
}

/** The screen's insets as the turned content has them. */
export function rotatedInsets(insets: EdgeInsets, rotation: ContentRotation): EdgeInsets {
  const { top, right, bottom, left } = insets;
  if (rotation === 'none') return insets;
  return rotation === 'clockwise'
    ? { top: right, right: bottom, bottom: left, left: top }
    : { top: left, right: top, bottom: right, left: bottom };
}

/** How far a finger has moved, in points, and how fast, in points a millisecond. */
export interface Drag {
  dx: number;
  dy: number;
  vx: number;
  vy: number;
}

/** A drag on the screen as the viewer of the turned content sees it. */
export const rotateGestureToLayer = (drag: Drag, rotation: ContentRotation): Drag => {
  'worklet';
  const { dx, dy, vx, vy } = drag;
  if (rotation === 'none') return drag;
  return rotation === 'clockwise'
    ? { dx: dy, dy: -dx, vx: vy, vy: -vx }
    : { dx: -dy, dy: dx, vx: -vy, vy: vx };
};
