import { useEffect, useRef, useSyncExternalStore } from 'react';
import { DEFAULT_LANDING } from '@/core/navigation';
import {
  clearPendingNativeLink,
  NATIVE_LINK_HOME_ROUTE_KEY,
  nativeLinkFallbackUrl,
  subscribePendingNativeLink,
} from '@/core/navigation/nativeLink';
import { useFlag } from '@/core/services';
import { FailClosedScreen } from '@/shell/FailClosedScreen';
import { returnTo } from '@/shell/returnTo';
import { useRouteParam } from '@/shell/useRouteParam';
import { Surface, Text } from '@/ui/primitives';
import { OpenInBrowserAction } from './OpenInBrowserAction';
import { showWebPage } from './showWebPage';

const webPageOf = (routeKey: string) =>
  routeKey === NATIVE_LINK_HOME_ROUTE_KEY ? null : nativeLinkFallbackUrl(routeKey);

/**
 * Handles the links that the website passes to the app: "home" opens the first tab, and any other page opens in the
 * browser.
 */
export function NativeLinkDispatchScreen() {
  const routeKey = useRouteParam('routeKey');
  const enabled = useFlag('native_verified_links');
  const dispatched = useRef(false);
  const webPage = useSyncExternalStore(subscribePendingNativeLink, () => webPageOf(routeKey));

  useEffect(() => {
    if (!enabled || dispatched.current) return;
    dispatched.current = true;
    const webPageUrl = webPageOf(routeKey);
    clearPendingNativeLink();
    if (webPageUrl) showWebPage(webPageUrl).catch(() => {});
    returnTo(DEFAULT_LANDING);
  }, [enabled, routeKey]);

  if (!enabled) {
    return <FailClosedScreen>{webPage ? <OpenInBrowserAction url={webPage} /> : null}</FailClosedScreen>;
  }
  return (
    <Surface style={{ flex: 1, alignItems: 'center', justifyContent: 'center' }}>
      <Text role="callout" tone="secondary">
        正在打开…
      </Text>
    </Surface>
  );
}
