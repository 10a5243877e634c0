import { useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';

const SETTINGS = {
  reduceMotionChanged: () => AccessibilityInfo.isReduceMotionEnabled(),
  screenReaderChanged: () => AccessibilityInfo.isScreenReaderEnabled(),
};

/** What the system has said last, so that only the first who asks begins without it. */
const known: Partial<Record<keyof typeof SETTINGS, boolean>> = {};

/**
 * One of the system's accessibility settings, named by the event that tells of its changes; undefined until
 * it has said.
 */
export function useAccessibilitySetting(event: keyof typeof SETTINGS): boolean | undefined {
  const [isOn, setIsOn] = useState(known[event]);
  useEffect(() => {
    let mounted = true;
    const take = (answer: boolean) => {
      known[event] = answer;
      if (mounted) setIsOn(answer);
    };
    SETTINGS[event]().then(take, () => {});
    const subscription = AccessibilityInfo.addEventListener(event, take);
    return () => {
      mounted = false;
      subscription.remove();
    };
  }, [event]);
  return isOn;
}
