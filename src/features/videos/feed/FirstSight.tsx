import { useQueryClient } from '@tanstack/react-query';
import { useGlobalSearchParams, useSegments } from 'expo-router';
import { type ReactNode, useDeferredValue, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { ArchiveItem } from '@/core/contract/records/videos';
import { DEFAULT_LANDING } from '@/core/navigation';
import { useFlag } from '@/core/services';
import { SystemBars } from '@/shell/SystemBars';
import { darkTheme, ThemeScope } from '@/ui/theme';
import { ALL_FEED_NAME_ZH, mergePages, orderPlaylists } from '../archive/archiveOrder';
import { catalogOptions } from '../archive/archiveQueries';
import { FeedHeader } from './header/FeedHeader';
import { FirstPicture } from './item/StillPage';

/**
 * An app that opens with the feed shows its first page, as the last run has left it, before `children` are put together:
 * all screens and their bars take several times as long.
 */
export function FirstSight({ children }: { children: ReactNode }) {
  const opening = useOpening();
  const isSeen = useDeferredValue(true, !opening);
  return isSeen || !opening ? children : <StillFeed {...opening} />;
}

interface Opening {
  item: ArchiveItem;
  playlistCount: number;
}

/** What the feed is known to open with, if the app opens with the feed. */
function useOpening(): Opening | null {
  const isOn = useFlag('video_matrix_feed');
  const route = `/${useSegments().join('/')}`;
  const isSent = Object.keys(useGlobalSearchParams()).length > 0;
  const queryClient = useQueryClient();
  const [opening] = useState(() => {
    if (!isOn || isSent || (route !== '/' && route !== DEFAULT_LANDING)) return null;
    const page = queryClient.getQueryData(catalogOptions.queryKey);
    const [item] = page ? mergePages([page]) : [];
    return page && item ? { item, playlistCount: orderPlaylists(page.playlists).length + 1 } : null;
  });
  return opening;
}

/** Stands exactly where the feed will be, and leaves it to that to be touched and read out. */
function StillFeed({ item, playlistCount }: Opening) {
  const { bottom } = useSafeAreaInsets();
  const { colors, components } = darkTheme;
  const bar = { height: components.tabBar.height + bottom, backgroundColor: colors['tabbar.immersive.bg'] };
  return (
    <ThemeScope forceDark>
      <SystemBars style="light" />
      <View
        aria-hidden
        importantForAccessibility="no-hide-descendants"
        style={{ flex: 1, pointerEvents: 'none', backgroundColor: colors['bg.canvas'] }}
      >
        <FeedHeader
          name={ALL_FEED_NAME_ZH}
          count={playlistCount}
          index={0}
          onPrev={nothing}
          onNext={nothing}
          onOpenDrawer={nothing}
        />
        <FirstPicture item={item} />
        <View style={bar} />
      </View>
    </ThemeScope>
  );
}

const nothing = () => {};
