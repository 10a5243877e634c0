export { ContentsEbooksScreen as default } from '@/features/contents/ebooks/ContentsEbooksScreen';
