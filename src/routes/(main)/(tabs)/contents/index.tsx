export { ContentsArchiveScreen as default } from '@/features/contents/archive/ContentsArchiveScreen';
