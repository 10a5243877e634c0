export { VideosLayout as default } from '@/features/videos/feed/VideosLayout';
