import Constants from 'expo-constants';
import { Linking } from 'react-native';
import { GOOGLE_PLAY_HOST } from '@/core/contract/origins';
import type { PlatformAdapters } from '../types';

export const ANDROID_PACKAGE = Constants.expoConfig?.android?.package ?? '';
export const PLAY_STORE_PAGE = `https://${GOOGLE_PLAY_HOST}/store/apps/details?id=${ANDROID_PACKAGE}`;

export const androidLinksAdapter: PlatformAdapters['links'] = {
  async openStoreListing() {
    try {
      await Linking.openURL(`market://details?id=${ANDROID_PACKAGE}`);
    } catch {
      await Linking.openURL(PLAY_STORE_PAGE);
    }
  },
};
