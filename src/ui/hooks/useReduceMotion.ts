import { useAccessibilitySetting } from './useAccessibilitySetting';

/** Whether the system asks for less motion; undefined until it has said. */
export const useReduceMotion = () => useAccessibilitySetting('reduceMotionChanged');
