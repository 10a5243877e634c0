import type { ViewProps } from 'react-native';

type Action = [label: string, act: () => void];

export interface Steps {
  /** Labels for a step in each direction. */
  forward: string;
  back: string;
  onStep: (direction: 1 | -1) => void;
  /** Only for browsers: what other keys do, by `event.key`. */
  keys?: Record<string, () => void>;
  /** Further accessibility actions by their names, such as "longpress". */
  others?: { longpress?: Action; [name: string]: Action | undefined };
}

/** For a control with a value: users who cannot drag it change the value in steps. */
export function adjustable({ forward, back, onStep, others }: Steps): ViewProps {
  const actions: Steps['others'] = {
    increment: [forward, () => onStep(1)],
    decrement: [back, () => onStep(-1)],
    ...others,
  };
  return {
    accessible: true,
    accessibilityRole: 'adjustable',
    accessibilityActions: Object.entries(actions).map(([name, action]) => ({ name, label: action?.[0] })),
    onAccessibilityAction: ({ nativeEvent: { actionName } }) => actions[actionName]?.[1](),
  };
}
