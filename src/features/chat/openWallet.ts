import { pushPage } from '@/shell/openScreen';

/** The wallet has an address over the tabs too, so that back leads to the question that was not paid. */
export const openWallet = () => pushPage('/(main)/chat/wallet');
