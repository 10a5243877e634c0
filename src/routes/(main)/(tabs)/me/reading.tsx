export { ReadingSettingsScreen as default } from '@/features/account/ReadingSettingsScreen';
