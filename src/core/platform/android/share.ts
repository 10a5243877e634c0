import type { PlatformAdapters } from '../types';

const sharing = () => require('expo-sharing') as typeof import('expo-sharing');

export const androidShareAdapter: PlatformAdapters['share'] = {
  fileShare: {
    isAvailableAsync: async () => sharing().isAvailableAsync(),
    shareAsync: async (fileUri, options) => sharing().shareAsync(fileUri, options),
  },
};
