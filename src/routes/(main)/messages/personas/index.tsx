export { PersonaDirectoryScreen as default } from '@/features/chat/PersonaDirectoryScreen';
