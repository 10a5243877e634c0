export { NotesCaptureScreen as default } from '@/features/notes/NotesCaptureScreen';
