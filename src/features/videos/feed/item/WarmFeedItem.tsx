import { youtubeIdOf } from '@/core/content/pageRef';
import { type MemberPlaybackState, useMemberPlayback } from '../../player/useMemberPlayback';
import { FeedItem, type FeedItemProps } from './FeedItem';

interface WarmFeedItemProps extends Omit<FeedItemProps, 'memberPlayback'> {
  /** Of the active item, which alone asks for grants and renews them. */
  foregroundMemberPlayback: MemberPlaybackState;
}

/** A page that is ready before it comes into view: it knows of every grant that is already there for its video. */
export function WarmFeedItem({ foregroundMemberPlayback, ...page }: WarmFeedItemProps) {
  const memberVideoId = page.item.access === 'members' ? youtubeIdOf(page.item) : null;
  const warmed = useMemberPlayback(memberVideoId, false);
  const isForeground = memberVideoId !== null && memberVideoId === foregroundMemberPlayback.videoId;
  return <FeedItem {...page} memberPlayback={isForeground ? foregroundMemberPlayback : warmed} />;
}
