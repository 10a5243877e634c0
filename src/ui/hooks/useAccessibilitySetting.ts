import { useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';

const SETTINGS = {
  reduceMotionChanged: () => AccessibilityInfo.isReduceMotionEnabled(),
  screenReaderChanged: () => AccessibilityInfo.isScreenReaderEnabled(),
};

/** The latest values. Only the first component that reads a setting starts without one. */
const latest: Partial<Record<keyof typeof SETTINGS, boolean>> = {};

/** An accessibility setting of the system, named by its change event; undefined until it has been read. */
export function useAccessibilitySetting(event: keyof typeof SETTINGS): boolean | undefined {
  const [isOn, setIsOn] = useState(latest[event]);
  useEffect(() => {
    let mounted = true;
    const update = (value: boolean) => {
      latest[event] = value;
      if (mounted) setIsOn(value);
    };
    SETTINGS[event]().then(update, () => {});
    const subscription = AccessibilityInfo.addEventListener(event, update);
    return () => {
      mounted = false;
      subscription.remove();
    };
  }, [event]);
  return isOn;
}
