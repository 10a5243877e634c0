import type { PressableProps } from 'react-native';

/** Goes to what a long press has opened far away from its control. */
export interface WayOn {
  label: string;
  go: () => void;
}

/** The props for a long press. With a label, screen readers offer the same action under that name. */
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

/** Phones need nothing here. See `longPress.web.ts`. */
export const ignoreLift = (): void => {};
