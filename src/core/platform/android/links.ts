import Constants from 'expo-constants';
import { Linking } from 'react-native';
import { APP_SCHEME, GOOGLE_PLAY_HOST } from '@/core/contract/origins';
import type { PlatformAdapters } from '../types';

/** Links to the product's website open the app instead of the browser. */
export const ANDROID_VERIFIED_WEB_LINKS = true;

export const ANDROID_PACKAGE = Constants.expoConfig?.android?.package ?? '';

export const ANDROID_STORE_LISTING = {
  primaryUrl: `market://details?id=${ANDROID_PACKAGE}`,
  fallbackUrl: `https://${GOOGLE_PLAY_HOST}/store/apps/details?id=${ANDROID_PACKAGE}`,
};

export const androidLinksAdapter: PlatformAdapters['links'] = {
  verifiedWebLinks: ANDROID_VERIFIED_WEB_LINKS,
  scheme: APP_SCHEME,
  storeListing: ANDROID_STORE_LISTING,
  async openStoreListing() {
    try {
      await Linking.openURL(ANDROID_STORE_LISTING.primaryUrl);
    } catch {
      await Linking.openURL(ANDROID_STORE_LISTING.fallbackUrl);
    }
  },
  disabledReason: null,
};
