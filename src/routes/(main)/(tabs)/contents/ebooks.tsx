export { ContentsEbooksScreen as default } from '@/features/contents/ContentsEbooksScreen';
