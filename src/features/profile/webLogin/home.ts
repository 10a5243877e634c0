import { DEFAULT_LANDING } from '@/core/navigation';
import { returnTo } from '@/shell/returnTo';

/** A button on every page of a web sign-in. */
export const HOME = { label: '回到首页', onPress: () => returnTo(DEFAULT_LANDING) };
