export { ContentsWikiScreen as default } from '@/features/contents/wiki/ContentsWikiScreen';
