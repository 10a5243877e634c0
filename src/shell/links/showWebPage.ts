import { getCustomTabsSupportingBrowsersAsync, openBrowserAsync } from 'expo-web-browser';
import { ignoreNextTapHere } from '@/ui/press/ignoredTaps';

/** A browser of this phone; undefined where the app need not choose one. */
async function findBrowser(): Promise<string | undefined> {
  try {
    const { defaultBrowserPackage, preferredBrowserPackage, browserPackages } =
      await getCustomTabsSupportingBrowsersAsync();
    return defaultBrowserPackage || preferredBrowserPackage || browserPackages[0];
  } catch {
    return undefined;
  }
}

/**
 * Shows a page of our web site over the app. Android opens the links that the app has claimed in the app
 * again, unless it is told in which browser.
 */
export async function showWebPage(url: string): Promise<void> {
  ignoreNextTapHere();
  await openBrowserAsync(url, { browserPackage: await findBrowser() });
}
