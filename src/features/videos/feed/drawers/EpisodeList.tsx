export { FlashList as EpisodeList } from '@shopify/flash-list';
