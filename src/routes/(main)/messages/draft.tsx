export { DraftChatScreen as default } from '@/features/messaging/DraftChatScreen';
