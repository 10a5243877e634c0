import type { PressableProps } from 'react-native';

/** Leads to what has come up far away from a control. */
export interface WayOn {
  label: string;
  go: () => void;
}

/** What a long press does. With a label, whoever cannot hold a finger there is offered the same under that name. */
export const longPress = (onLongPress?: () => void, label?: string, wayOn?: WayOn): PressableProps => ({
  onLongPress,
  ...(onLongPress &&
    label && {
      accessibilityActions: [
        { name: 'longpress', label },
        ...(wayOn ? [{ name: 'wayOn', label: wayOn.label }] : []),
      ],
      onAccessibilityAction: ({ nativeEvent }) => {
        if (nativeEvent.actionName === 'longpress') onLongPress();
        else if (nativeEvent.actionName === 'wayOn') wayOn?.go();
      },
    }),
});

/** For a finger that rests, as whoever listens to gestures finds out. */
export const ignoreLift = (): void => {};
