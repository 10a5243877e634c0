export { ReferralScreen as default } from '@/features/account/wallet/ReferralScreen';
