import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { afterFrame } from './afterFrame';
import { SPOT_RADIUS as RADIUS, SECOND_TAP_MS, useCovers } from './ignoredTaps';
import { lastTouch, type Spot } from './lastTouch';

/** Nobody aims as quickly at what has just come. */
const AIM_MS = 100;

interface SecondTapGuardProps {
  /** For a layer that is turned: where a spot of the window lies in it. */
  place?: (spot: Spot) => Spot;
}

/**
 * Many people tap twice, and the second tap would hit what the first has opened. Stands as the last child of all that
 * comes over something else, and takes what is touched at the spot of the last press for a moment.
 */
export const DoubleTapGuard = (props: SecondTapGuardProps) => <CoveredSpot key={useCovers()} {...props} />;

function CoveredSpot({ place }: SecondTapGuardProps) {
  const layer = useRef<View>(null);
  const [spot, setSpot] = useState(lastTouch);
  const [origin, setOrigin] = useState({ x: 0, y: 0 });
  const end = useRef<ReturnType<typeof setTimeout>>(undefined);
  const stay = () => {
    const leftMs = spot ? spot.at + SECOND_TAP_MS - Date.now() : 0;
    clearTimeout(end.current);
    end.current = setTimeout(() => setSpot(null), Math.max(leftMs, AIM_MS));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: for what the press before has brought
  useEffect(() => {
    layer.current?.measureInWindow((x, y) => {
      if (x !== 0 || y !== 0) setOrigin({ x, y });
    });
    let isHere = true;
    // Until it can be seen, nothing here is meant.
    afterFrame(() => {
      if (isHere) stay();
    });
    return () => {
      isHere = false;
      clearTimeout(end.current);
    };
  }, []);
  if (!spot) return null;
  const { x, y } = place?.(spot) ?? { x: spot.x - origin.x, y: spot.y - origin.y };
  return (
    <View
      ref={layer}
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[StyleSheet.absoluteFill, styles.layer]}
    >
      <View
        testID="second-tap-guard"
        // A browser asks only at the end of a touch what it has hit.
        onTouchStart={stay}
        style={[styles.spot, { left: x - RADIUS, top: y - RADIUS }]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { zIndex: 20, overflow: 'hidden', pointerEvents: 'box-none' },
  spot: {
    position: 'absolute',
    width: 2 * RADIUS,
    height: 2 * RADIUS,
    borderRadius: RADIUS,
    // Nobody sees it, but gestures on Android go through what has no background.
    backgroundColor: '#00000001',
  },
});
