import type { PressableProps } from 'react-native';

/** A browser has a word of its own for what is chosen or on, by what kind of control it is. */
const ON: Record<string, string> = { radio: 'aria-checked', checkbox: 'aria-checked', tab: 'aria-selected' };

/**
 * React Native's browser form drops `accessibilityState`. Where `aria-current` tells a list's current row,
 * that is enough.
 */
export function spokenState(control: PressableProps): PressableProps {
  const { accessibilityState, accessibilityRole = 'button' } = control;
  if (!accessibilityState || 'aria-current' in control) return {};
  const { selected, checked = selected, busy, expanded } = accessibilityState;
  return { [ON[accessibilityRole] ?? 'aria-pressed']: checked, 'aria-busy': busy, 'aria-expanded': expanded };
}
