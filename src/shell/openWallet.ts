import { screenHref } from '@/core/navigation/screenHref';
import { pushPage } from '@/shell/openScreen';
import { isActivePage } from '@/shell/returnTo';

/** The wallet has an address over the tabs too, so that back leads to the question that was not paid. */
const OVER_TABS = '/(main)/chat/wallet';

export const openWallet = () => pushPage(OVER_TABS);

/** From either of the two, back leads to the wallet again. */
export const openReferral = () =>
  pushPage(isActivePage(OVER_TABS) ? `${OVER_TABS}/referral` : screenHref('WALLET_REFERRAL'));
