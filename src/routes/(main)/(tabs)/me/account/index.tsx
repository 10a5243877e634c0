export { AccountDataScreen as default } from '@/features/account/AccountDataScreen';
