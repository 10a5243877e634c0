import Constants from 'expo-constants';
import { Linking } from 'react-native';
import { androidPlatformAdapters } from './android';
import { nativeAppleAuthenticationPort } from './nativeSignIn';
import type { PlatformAdapters } from './types';

const notifications = () => require('expo-notifications') as typeof import('expo-notifications');

const { auth, push } = androidPlatformAdapters;
const storeUrl = Constants.expoConfig?.ios?.appStoreUrl ?? '';

/** What an iPhone does differently. */
const iosPlatformAdapters: PlatformAdapters = {
  ...androidPlatformAdapters,
  os: 'ios',
  auth: {
    ...auth,
    apple: nativeAppleAuthenticationPort,
    appleButtonSupported: true,
    appleProofSupported: true,
  },
  links: { openStoreListing: () => Linking.openURL(storeUrl) },
  push: {
    ...push,
    createPort: () => ({
      ...push.createPort(),
      setBadgeCount: async (count) => notifications().setBadgeCountAsync(count),
    }),
  },
};

export const platform = (): PlatformAdapters => iosPlatformAdapters;
