export { WebQrLoginConfirmScreen as default } from '@/features/profile/WebQrLoginConfirmScreen';
