export { MeHomeScreen as default } from '@/features/account/MeHomeScreen';
