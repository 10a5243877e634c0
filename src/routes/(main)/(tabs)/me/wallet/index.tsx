export { WalletHomeScreen as default } from '@/features/account/WalletHomeScreen';
