import { Linking } from 'react-native';
import { androidAuthAdapter } from './android/auth';
import { ANDROID_STORE_LISTING, androidLinksAdapter } from './android/links';
import { androidMediaAdapter } from './android/media';
import { androidPermissionsAdapter } from './android/permissions';
import { androidSystemAdapter } from './android/system';
import type { PlatformAdapters } from './types';
import { webPushAdapter } from './web/push';
import { webShareAdapter } from './web/share';

/** In the browser, the app behaves as on an Android phone. */
const webPlatformAdapters: PlatformAdapters = {
  os: 'android',
  auth: androidAuthAdapter,
  push: webPushAdapter,
  media: androidMediaAdapter,
  links: {
    ...androidLinksAdapter,
    openStoreListing: () => Linking.openURL(ANDROID_STORE_LISTING.fallbackUrl),
  },
  permissions: androidPermissionsAdapter,
  share: webShareAdapter,
  system: androidSystemAdapter,
};

export const platform = (): PlatformAdapters => webPlatformAdapters;
