import { useEffect, useEffectEvent } from 'react';
import { youtubeIdOf } from '@/core/content/pageRef';
import { goBack } from '@/shell/goBack';
import { pushScreen } from '@/shell/openScreen';
import { returnTo } from '@/shell/returnTo';
import { EmptyState, ErrorState, LoadingState, QueryStatus } from '@/ui/state';
import { useArchiveItem } from '../archive/archiveItem';
import { unifiedFeedIntent } from './position/feedIntent';

interface UnlistedVideoProps {
  /** The video that the feed was opened for. */
  archiveId: number;
  /** Called after the video was opened on a page of its own, so that the feed can show its playlists again. */
  onOpened: () => void;
}

/**
 * Shown when the feed does not contain the video that it was opened for. A free video is opened on a page of its own
 * instead.
 */
export function UnlistedVideo({ archiveId, onOpened }: UnlistedVideoProps) {
  const query = useArchiveItem(String(archiveId));
  const { data: item, isLoading } = query;
  const isFree = item?.access === 'free';
  const openOwnPage = useEffectEvent(() => {
    if (!item) return;
    pushScreen('VIDEO_PLAYER', { videoId: youtubeIdOf(item) ?? item.id });
    onOpened();
  });
  useEffect(() => {
    if (isFree) openOwnPage();
  }, [isFree]);

  if (isLoading || isFree) return <LoadingState label="定位视频" />;
  if (item === undefined) return <QueryStatus query={query} loading="定位视频" />;
  // The video exists, but the feed has not found its place in the playlist.
  if (item) return <ErrorState title="视频暂时打不开" onRetry={() => returnTo(unifiedFeedIntent(item))} />;
  return (
    <EmptyState
      title="没有找到对应视频"
      hint="内容可能已经移动或下架。"
      action={{ label: '返回内容', onPress: () => goBack() }}
    />
  );
}
