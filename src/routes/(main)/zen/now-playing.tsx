export { ZenNowPlayingScreen as default } from '@/features/zen/ZenNowPlayingScreen';
