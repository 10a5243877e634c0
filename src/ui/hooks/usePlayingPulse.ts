import { useEffect, useState } from 'react';
import { useRouteFocused } from '@/core/navigation';
import { motion } from '../theme';
import { useIsForeground } from './useIsForeground';
import { useReduceMotion } from './useReduceMotion';

/** Music plays for hours. A pulse that is drawn in every frame would take a sixth of a processor all the while. */
const STEP_MS = motion.playingPulse.period / 2;

/**
 * How many milliseconds the pulse of what plays has run, in steps that cost next to nothing. Null while it
 * stands still: nothing sounds, its screen is not in front, or the user has asked for less motion.
 */
export function usePlayingPulse(isPlaying = true): number | null {
  const [steps, setSteps] = useState(0);
  const isInFront = useRouteFocused();
  const isForeground = useIsForeground();
  const isStill = useReduceMotion() !== false;
  const pulses = isPlaying && !isStill && isForeground && isInFront;
  useEffect(() => {
    if (!pulses) return;
    const clock = setInterval(() => setSteps((step) => step + 1), STEP_MS);
    return () => clearInterval(clock);
  }, [pulses]);
  return pulses ? steps * STEP_MS : null;
}
