import type { ViewProps } from 'react-native';
import { menuKeys } from '../primitives/longPress.web';
import type { Steps } from './adjustable';

const STEPS: Record<string, 1 | -1> = { ArrowRight: 1, ArrowUp: 1, ArrowLeft: -1, ArrowDown: -1 };

/** In browsers, screen readers use the same keys. */
export const adjustable = ({ onStep, keys, others }: Steps): ViewProps =>
  ({
    accessibilityRole: 'adjustable',
    tabIndex: 0,
    onKeyDownCapture(event: KeyboardEvent) {
      // The gesture library would treat the key as a touch in the middle of the control.
      if (event.key === 'Enter' || event.key === ' ') event.stopPropagation();
    },
    onKeyDown(event: KeyboardEvent) {
      if (others?.longpress) menuKeys(others.longpress[1]).onKeyDown(event);
      const direction = STEPS[event.key];
      const act = direction ? () => onStep(direction) : keys?.[event.key];
      if (!act || event.altKey || event.ctrlKey || event.metaKey) return;
      event.preventDefault();
      // The page may handle these keys too.
      event.stopPropagation();
      act();
    },
  }) as object as ViewProps;
