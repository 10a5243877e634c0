export { ContentsNotesScreen as default } from '@/features/notes/ContentsNotesScreen';
