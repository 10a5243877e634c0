export { DeveloperScreen as default } from '@/features/account/DeveloperScreen';
