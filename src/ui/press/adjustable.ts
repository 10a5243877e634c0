import type { ViewProps } from 'react-native';

type Action = [label: string, act: () => void];

export interface Steps {
  /** What a step in each direction is called. */
  forward: string;
  back: string;
  onStep: (direction: 1 | -1) => void;
  /** What else can be done with it, by the names that screen readers know. */
  others?: { longpress?: Action; [name: string]: Action | undefined };
}

/** For a control with a value: who cannot drag it moves it in steps. */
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
