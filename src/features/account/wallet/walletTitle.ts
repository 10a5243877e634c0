export const WALLET_TITLE = '钱包与订阅';
