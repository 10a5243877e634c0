import { useSegments } from 'expo-router';
import { useState } from 'react';

/** Whether the feed is visible: it is active, or covered only by a sheet with its comments or its chat. */
export function useIsFeedVisible(isFocused: boolean): boolean {
  const [, group, screen]: string[] = useSegments();
  const [wasVisible, setIsVisible] = useState(true);
  const isVisible = isFocused || (wasVisible && (screen === 'videos' || group === 'engagement'));
  if (isVisible !== wasVisible) setIsVisible(isVisible);
  return isVisible;
}
