export { ResearchListScreen as default } from '@/features/chat/ResearchListScreen';
