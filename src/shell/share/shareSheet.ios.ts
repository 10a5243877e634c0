import { Share } from 'react-native';
import type { OpenShareSheet } from './publicPageShare';

/** iOS shows a preview of the page when it gets the URL alone. */
export const openShareSheet: OpenShareSheet = async ({ url, title }) => {
  const { action } = await Share.share({ url }, { subject: title });
  return action === Share.dismissedAction ? 'dismissed' : 'shared';
};
