import { DEFAULT_LANDING } from '@/core/navigation';
import { returnTo } from '@/shell/returnTo';

/** The button that leaves the pages on which the user allows a browser to sign in. */
export const HOME = { label: '回到首页', onPress: () => returnTo(DEFAULT_LANDING) };
