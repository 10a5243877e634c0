export { ContentsWikiScreen as default } from '@/features/contents/ContentsWikiScreen';
