import { usePathname } from 'expo-router';
import { useEffect, useState } from 'react';
import { DEFAULT_LANDING, takePendingLink } from '@/core/navigation';
import { WEB_QR_LOGIN_ROUTE } from '@/core/navigation/webQrLogin';
import { Page } from '@/shell/Page';
import { returnTo } from '@/shell/returnTo';
import { EmptyState } from '@/ui/state';
import { OpenInBrowserAction } from './OpenInBrowserAction';

export function isQrLoginPath(path: string): boolean {
  const [bare = ''] = path.split(/[?#]/, 1);
  return bare === WEB_QR_LOGIN_ROUTE || bare.startsWith(`${WEB_QR_LOGIN_ROUTE}/`);
}

/** For an address without a screen. */
export function NotFoundScreen() {
  const isQrLogin = isQrLoginPath(usePathname());
  const [link, setLink] = useState<string | null>(null);
  // Take only the link that has opened this page. The next link opens a page of its own.
  useEffect(() => setLink(takePendingLink()), []);
  return (
    <Page testID="app-not-found">
      <EmptyState
        title="这个链接无法在 App 内打开"
        hint={
          isQrLogin
            ? '请在 App 内「设置 → 扫描二维码」扫描网页上的二维码。'
            : '你可以回到网页上继续这个操作。'
        }
        action={{ label: '回到首页', onPress: () => returnTo(DEFAULT_LANDING) }}
      >
        {link ? <OpenInBrowserAction url={link} /> : null}
      </EmptyState>
    </Page>
  );
}
