import type { Href } from 'expo-router';
import { returnTo } from '@/shell/returnTo';
import { getStartRoute } from './pageAddress';
import { pathInApp, redirectProfileSystemPath } from './redirectProfileSystemPath';

/** The navigator calls this for every link that starts the app or arrives while it is running. */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }): string | null {
  const route = redirectProfileSystemPath({ path });
  if (initial) return getStartRoute() ?? route;
  // The navigator itself would open another copy of the tabs.
  returnTo(pathInApp(route) as Href);
  return null;
}
