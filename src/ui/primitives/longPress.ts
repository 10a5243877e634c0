import type { PressableProps } from 'react-native';

type OnLongPress = PressableProps['onLongPress'];

/** A finger that is lifted after a long press does nothing more. */
export const asWholePress = (onLongPress: OnLongPress): OnLongPress => onLongPress;
