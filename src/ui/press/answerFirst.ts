import type { PressableProps } from 'react-native';

/** Phones show the pressed look even while JavaScript is busy. */
export const answerFirst = (onPress: PressableProps['onPress']) => onPress;

export const HELD_LOOK = {};
