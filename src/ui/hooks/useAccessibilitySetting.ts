import { useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';

const SETTINGS = {
  reduceMotionChanged: () => AccessibilityInfo.isReduceMotionEnabled(),
  screenReaderChanged: () => AccessibilityInfo.isScreenReaderEnabled(),
};

/** One of the system's accessibility settings, named by the event that tells of its changes; undefined until it has said. */
export function useAccessibilitySetting(event: keyof typeof SETTINGS): boolean | undefined {
  const [isOn, setIsOn] = useState<boolean>();
  useEffect(() => {
    let mounted = true;
    SETTINGS[event]().then(
      (answer) => mounted && setIsOn(answer),
      () => {},
    );
    const subscription = AccessibilityInfo.addEventListener(event, setIsOn);
    return () => {
      mounted = false;
      subscription.remove();
    };
  }, [event]);
  return isOn;
}
