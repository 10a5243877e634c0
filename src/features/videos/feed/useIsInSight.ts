import { useSegments } from 'expo-router';
import { useState } from 'react';

/** Whether the feed is visible: it is active, or covered only by a sheet with its comments or its chat. */
export function useIsInSight(): boolean {
  const [, room, screen]: string[] = useSegments();
  const [wasInSight, setIsInSight] = useState(true);
  const isInSight = screen === 'videos' || (room === 'engagement' && wasInSight);
  if (isInSight !== wasInSight) setIsInSight(isInSight);
  return isInSight;
}
