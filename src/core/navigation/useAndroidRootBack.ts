import { router, useSegments } from 'expo-router';
import { useEffect } from 'react';
import { installRootBackHandler } from './rootBack';
import { tabFromSegments } from './tabs';

/** For the layout around the tabs and the main stack. */
export function useAndroidRootBack(): void {
  const tab = tabFromSegments(useSegments());
  useEffect(
    () =>
      installRootBackHandler({
        canGoBack: () => router.canGoBack(),
        goBack: () => router.back(),
        currentTab: () => tab,
        goToTab: (name) => router.navigate(`/${name}`),
      }),
    [tab],
  );
}
