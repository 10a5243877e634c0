import type { PressableProps } from 'react-native';

/** Phones show the pressed look even while JavaScript is busy. */
export const deferPress = (onPress: PressableProps['onPress']) => onPress;

export const PRESS_OUT_DELAY = {};
