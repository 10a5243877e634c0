import { useAccessibilitySetting } from './useAccessibilitySetting';

/** Whether the system asks for reduced motion; undefined until it has been read. */
export const useReduceMotion = () => useAccessibilitySetting('reduceMotionChanged');
