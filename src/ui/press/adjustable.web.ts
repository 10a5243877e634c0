import type { ViewProps } from 'react-native';
import { menuKeys } from '../primitives/longPress.web';
import type { Steps } from './adjustable';

const STEPS: Record<string, 1 | -1> = { ArrowRight: 1, ArrowUp: 1, ArrowLeft: -1, ArrowDown: -1 };

/** A browser's screen readers press the same keys. */
export const adjustable = ({ onStep, others }: Steps): ViewProps =>
  ({
    accessibilityRole: 'adjustable',
    tabIndex: 0,
    onKeyDownCapture(event: KeyboardEvent) {
      // The library for gestures would take it for a touch in the middle.
      if (event.key === 'Enter' || event.key === ' ') event.stopPropagation();
    },
    onKeyDown(event: KeyboardEvent) {
      if (others?.longpress) menuKeys(others.longpress[1]).onKeyDown(event);
      const direction = STEPS[event.key];
      if (!direction || event.altKey || event.ctrlKey || event.metaKey) return;
      event.preventDefault();
      // The page around it may listen for them, too.
      event.stopPropagation();
      onStep(direction);
    },
  }) as ViewProps;
