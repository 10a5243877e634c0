export { WalletHomeScreen as default } from '@/features/account/wallet/WalletHomeScreen';
