export { NotesExportsScreen as default } from '@/features/notes/NotesExportsScreen';
