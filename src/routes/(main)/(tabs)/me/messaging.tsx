export { MessagingPrivacyScreen as default } from '@/features/messaging/MessagingPrivacyScreen';
