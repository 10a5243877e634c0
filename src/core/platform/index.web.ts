import { Linking } from 'react-native';
import { androidAuthAdapter } from './android/auth';
import { PLAY_STORE_PAGE } from './android/links';
import { androidMediaAdapter } from './android/media';
import { androidPermissionsAdapter } from './android/permissions';
import type { PlatformAdapters } from './types';
import { webPushAdapter } from './web/push';
import { webShareAdapter } from './web/share';

/** The browser shows the app as it is on an Android phone. */
const webPlatformAdapters: PlatformAdapters = {
  os: 'android',
  auth: androidAuthAdapter,
  push: webPushAdapter,
  media: androidMediaAdapter,
  links: { openStoreListing: () => Linking.openURL(PLAY_STORE_PAGE) },
  permissions: androidPermissionsAdapter,
  share: webShareAdapter,
};

export const platform = (): PlatformAdapters => webPlatformAdapters;
