import type { Href } from 'expo-router';
import { returnTo } from '@/shell/returnTo';
import { chosenStart } from './pageAddress';
import { pathInApp, redirectProfileSystemPath } from './redirectProfileSystemPath';

/** The navigator asks this for every address that starts the app or reaches it while it runs. */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }): string | null {
  const route = redirectProfileSystemPath({ path });
  if (initial) return chosenStart() ?? route;
  // By itself the navigator would open another copy of the tabs over the one that is there.
  returnTo(pathInApp(route) as Href);
  return null;
}
