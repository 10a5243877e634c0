export { ContentsScripturesScreen as default } from '@/features/contents/ContentsScripturesScreen';
