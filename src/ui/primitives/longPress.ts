import type { PressableProps } from 'react-native';

/** Leads the user to what a long press has opened far away from its control. */
export interface FollowUp {
  label: string;
  go: () => void;
}

/** The props for a long press. With a label, screen readers offer the same action under that name. */
export const longPress = (onLongPress?: () => void, label?: string, followUp?: FollowUp): PressableProps => ({
  onLongPress,
  ...(onLongPress &&
    label && {
      accessibilityActions: [
        { name: 'longpress', label },
        ...(followUp ? [{ name: 'followUp', label: followUp.label }] : []),
      ],
      onAccessibilityAction: ({ nativeEvent }) => {
        if (nativeEvent.actionName === 'longpress') onLongPress();
        else if (nativeEvent.actionName === 'followUp') followUp?.go();
      },
    }),
});

/** Phones need nothing here. See `longPress.web.ts`. */
export const ignoreRelease = (): void => {};
