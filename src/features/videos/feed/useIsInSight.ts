import { useSegments } from 'expo-router';
import { useState } from 'react';

/** Whether the feed can be seen: it is in front, or only a sheet with its comments or its chat lies over it. */
export function useIsInSight(): boolean {
  const [, room, screen]: string[] = useSegments();
  const [wasInSight, setIsInSight] = useState(true);
  const isInSight = screen === 'videos' || (room === 'engagement' && wasInSight);
  if (isInSight !== wasInSight) setIsInSight(isInSight);
  return isInSight;
}
