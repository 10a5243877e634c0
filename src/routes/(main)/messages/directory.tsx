export { MsgDirectoryScreen as default } from '@/features/messaging/MsgDirectoryScreen';
