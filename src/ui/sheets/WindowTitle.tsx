import { useOpeningFocus } from '../press/useOpeningFocus';
import { Text, type TextProps } from '../primitives';

/** The heading of what opens over a page. Screen readers and the keyboard start there. */
export function WindowTitle(props: TextProps) {
  return <Text ref={useOpeningFocus()} accessibilityRole="header" {...props} />;
}
