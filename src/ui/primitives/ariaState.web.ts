import type { PressableProps } from 'react-native';

/** The ARIA attribute for "selected" or "on" depends on the kind of control. */
const ON: Record<string, string> = { radio: 'aria-checked', checkbox: 'aria-checked', tab: 'aria-selected' };

/**
 * React Native for the web drops `accessibilityState`, so this converts it to ARIA attributes. A row with
 * `aria-current` needs nothing more.
 */
export function ariaState(control: PressableProps): PressableProps {
  const { accessibilityState, accessibilityRole = 'button' } = control;
  if (!accessibilityState || 'aria-current' in control) return {};
  const { selected, checked = selected, busy, expanded } = accessibilityState;
  return { [ON[accessibilityRole] ?? 'aria-pressed']: checked, 'aria-busy': busy, 'aria-expanded': expanded };
}
