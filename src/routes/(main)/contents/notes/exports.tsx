export { NotesExportsScreen as default } from '@/features/notes/exports/NotesExportsScreen';
