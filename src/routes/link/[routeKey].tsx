export { NativeLinkDispatchScreen as default } from '@/shell/links/NativeLinkDispatchScreen';
