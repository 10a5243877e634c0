export { ContentsScripturesScreen as default } from '@/features/contents/scriptures/ContentsScripturesScreen';
