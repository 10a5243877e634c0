export { MeHomeScreen as default } from '@/features/account/home/MeHomeScreen';
