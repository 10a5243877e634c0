export { PreferencesScreen as default } from '@/features/account/preferences/PreferencesScreen';
