import { screenHref } from '@/core/navigation/screenHref';
import { pushPage } from '@/shell/openScreen';
import { isActivePage } from '@/shell/returnTo';

/**
 * The wallet has a second address outside of the tabs. From there, "back" leads to the question that could not be paid.
 */
const OVER_TABS = '/(main)/chat/wallet';

export const openWallet = () => pushPage(OVER_TABS);

/** Opens the referral page over the wallet that is open, so that "back" returns to the same wallet. */
export const openReferral = () =>
  pushPage(isActivePage(OVER_TABS) ? `${OVER_TABS}/referral` : screenHref('WALLET_REFERRAL'));
