import Constants from 'expo-constants';
import { Linking } from 'react-native';
import { androidPlatformAdapters } from './android';
import { nativeAppleAuthenticationPort } from './nativeSignIn';
import type { PlatformAdapters } from './types';

const haptics = () => require('expo-haptics') as typeof import('expo-haptics');

const notifications = () => require('expo-notifications') as typeof import('expo-notifications');

const { auth, links, push, system } = androidPlatformAdapters;
const storeUrl = Constants.expoConfig?.ios?.appStoreUrl ?? '';

/** Replaces the adapters that differ on iPhones. */
const iosPlatformAdapters: PlatformAdapters = {
  ...androidPlatformAdapters,
  os: 'ios',
  auth: {
    ...auth,
    apple: nativeAppleAuthenticationPort,
    appleButtonSupported: true,
    appleProofSupported: true,
  },
  links: {
    ...links,
    storeListing: { primaryUrl: storeUrl, fallbackUrl: storeUrl },
    openStoreListing: () => Linking.openURL(storeUrl),
  },
  push: {
    ...push,
    createPort: () => ({
      ...push.createPort(),
      setBadgeCount: async (count) => notifications().setBadgeCountAsync(count),
    }),
  },
  system: {
    ...system,
    showTransientMessage: () => false,
    haptics: {
      selection: () => void haptics().selectionAsync(),
      impact: () => void haptics().impactAsync(),
    },
  },
};

export const platform = (): PlatformAdapters => iosPlatformAdapters;
