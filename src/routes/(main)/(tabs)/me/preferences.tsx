export { PreferencesScreen as default } from '@/features/account/PreferencesScreen';
