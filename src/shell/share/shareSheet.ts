import { Share } from 'react-native';
import type { OpenShareSheet } from './publicPageShare';

export const openShareSheet: OpenShareSheet = async ({ title, message }) => {
  const { action } = await Share.share({ title, message });
  return action === Share.dismissedAction ? 'dismissed' : 'shared';
};
