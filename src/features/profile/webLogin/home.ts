import { DEFAULT_LANDING } from '@/core/navigation';
import { returnTo } from '@/shell/returnTo';

/** The way out that every page of a web sign-in has. */
export const HOME = { label: '回到首页', onPress: () => returnTo(DEFAULT_LANDING) };
