import { FadeIn, ReduceMotion } from 'react-native-reanimated';
import { motion } from './theme';

/**
 * For what says that something is waited for. A short wait is not worth a word, and signs that flash by look like a
 * fault. Who wants no motion waits as long: without the animation there is no delay.
 */
export const delayedFadeIn = (delayMs = 300) =>
  FadeIn.delay(delayMs).duration(motion.standard).reduceMotion(ReduceMotion.Never);
