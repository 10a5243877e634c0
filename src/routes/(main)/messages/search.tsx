export { MsgSearchScreen as default } from '@/features/hub/MsgSearchScreen';
