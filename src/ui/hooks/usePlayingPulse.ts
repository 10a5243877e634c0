import { useEffect, useState } from 'react';
import { useRouteFocused } from '@/core/navigation';
import { motion } from '../theme';
import { useIsForeground } from './useIsForeground';
import { useReduceMotion } from './useReduceMotion';

/** Music plays for hours. An animation in every frame would use a sixth of a processor all that time. */
const STEP_MS = motion.playingPulse.period / 2;

/**
 * The elapsed milliseconds of the "now playing" animation, in a few steps per second to save power. Null while nothing
 * plays, while the screen is not visible, and when the user prefers reduced motion.
 */
export function usePlayingPulse(isPlaying = true): number | null {
  const [steps, setSteps] = useState(0);
  const isFocused = useRouteFocused();
  const isForeground = useIsForeground();
  const reducesMotion = useReduceMotion() !== false;
  const pulses = isPlaying && !reducesMotion && isForeground && isFocused;
  useEffect(() => {
    if (!pulses) return;
    const clock = setInterval(() => setSteps((step) => step + 1), STEP_MS);
    return () => clearInterval(clock);
  }, [pulses]);
  return pulses ? steps * STEP_MS : null;
}
