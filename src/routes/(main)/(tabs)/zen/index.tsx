export { ZenHomeScreen as default } from '@/features/zen/ZenHomeScreen';
