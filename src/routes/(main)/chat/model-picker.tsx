export { ModelPickerScreen as default } from '@/features/chat/ModelPickerScreen';
