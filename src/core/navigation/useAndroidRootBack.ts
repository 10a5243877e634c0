import { router, useSegments } from 'expo-router';
import { useEffectEvent, useLayoutEffect } from 'react';
import { registerAndroidBackHandler } from '@/core/platform/backHandler';
import { type RootBackContext, rootBackAction } from './rootBack';
import { tabFromSegments } from './tabs';

/** Returns the function that removes the listener. */
export const installRootBackHandler = (context: RootBackContext) =>
  registerAndroidBackHandler(() => rootBackAction(context));

/** Call it in the layout around the tabs and the main stack. */
export function useAndroidRootBack(): void {
  const segments = useSegments();
  const currentTab = useEffectEvent(() => tabFromSegments(segments));
  // The handlers of the screens are registered later, and so they are called first.
  useLayoutEffect(
    () =>
      installRootBackHandler({
        canGoBack: () => router.canGoBack(),
        goBack: () => router.back(),
        currentTab: () => currentTab(),
        goToTab: (name) => router.navigate(`/${name}`),
      }),
    [],
  );
}
