export { NotificationSettingsScreen as default } from '@/features/push/NotificationSettingsScreen';
