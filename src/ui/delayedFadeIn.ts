import { FadeIn, ReduceMotion } from 'react-native-reanimated';
import { motion } from './theme';

/**
 * Delays a loading indicator: one that only flashes up looks like a fault. Reduced motion is ignored, because without
 * the animation there would be no delay.
 */
export const delayedFadeIn = (delayMs = 300) =>
  FadeIn.delay(delayMs).duration(motion.standard).reduceMotion(ReduceMotion.Never);
