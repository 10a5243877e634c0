export { VideoFeedRoute as default } from '@/features/videos/feed/VideoFeedRoute';
