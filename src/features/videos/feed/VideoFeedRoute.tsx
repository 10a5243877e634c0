import { useLocalSearchParams } from 'expo-router';
import { useRouteFocused } from '@/core/navigation';
import { type FeedIntentParams, readFeedIntent } from './position/feedIntent';
import { useIsFeedVisible } from './useIsFeedVisible';
import { VideoFeedScreen } from './VideoFeedScreen';

/** A new request ID creates a new feed. Otherwise the user returns to the existing one. */
export function VideoFeedRoute() {
  const intent = readFeedIntent(useLocalSearchParams<FeedIntentParams>());
  return (
    <VideoFeedScreen
      key={intent?.requestId ?? 'default-feed'}
      focused={useRouteFocused()}
      isVisible={useIsFeedVisible()}
      intent={intent}
    />
  );
}
