import { router, useSegments } from 'expo-router';
import { useEffect } from 'react';
import { registerAndroidBackHandler } from '@/core/platform/backHandler';
import { type RootBackContext, rootBackAction } from './rootBack';
import { tabFromSegments } from './tabs';

/** Returns the function that removes the listener. */
export const installRootBackHandler = (context: RootBackContext) =>
  registerAndroidBackHandler(() => rootBackAction(context));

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
