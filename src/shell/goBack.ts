import { type Href, router } from 'expo-router';
import { DEFAULT_LANDING, SCREENS, TAB_ROOTS } from '@/core/navigation';
import { isSameFile } from './openPages';
import { visiblePage } from './returnTo';

/** The tab that the page in front belongs to. */
function tabOfFront(): Href {
  const { name = '' } = visiblePage() ?? {};
  const screen = Object.values(SCREENS).find(({ route }) => isSameFile(route, name));
  return !screen || screen.tab === 'shell' ? DEFAULT_LANDING : TAB_ROOTS[screen.tab];
}

/** Back to where the user came from. A screen that a link has opened leads on to `otherwise`, or else to its tab. */
export function goBack(otherwise?: Href) {
  if (router.canGoBack()) router.back();
  else router.replace(otherwise ?? tabOfFront());
}
