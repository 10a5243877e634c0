import { AccessibilityInfo, type Text, type View } from 'react-native';

/** Moves the focus of a screen reader to a control or a heading. In a browser, this is also the keyboard's focus. */
export function giveFocus(control: View | Text | null | undefined): void {
  if (control) AccessibilityInfo.sendAccessibilityEvent(control, 'focus');
}
