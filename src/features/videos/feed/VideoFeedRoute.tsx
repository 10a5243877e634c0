import { useLocalSearchParams } from 'expo-router';
import { useRouteFocused } from '@/core/navigation';
import { type FeedIntentParams, readFeedIntent } from './position/feedIntent';
import { useIsFeedVisible } from './useIsFeedVisible';
import { VideoFeedScreen } from './VideoFeedScreen';

/** A new request ID creates a new feed. Otherwise the user returns to the existing one. */
export function VideoFeedRoute() {
  const intent = readFeedIntent(useLocalSearchParams<FeedIntentParams>());
  const isFocused = useRouteFocused();
  return (
    <VideoFeedScreen
      key={intent?.requestId ?? 'default-feed'}
      focused={isFocused}
      isVisible={useIsFeedVisible(isFocused)}
      intent={intent}
    />
  );
}
