import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import type { ArchiveItem, ArchivePlaylist } from '@/core/contract/records/videos';
import { Gradient } from '@/ui/gallery/Gradient';
import type { GallerySection } from '@/ui/gallery/section';
import { palette, ThemeScope } from '@/ui/theme';
import { DEFAULT_CONTENT_ROTATION as ROTATION, rotatedStageStyle } from '../player/rotation/gravityRotation';
import { EpisodeDrawer } from './drawers/EpisodeDrawer';
import { PlaylistDrawer } from './drawers/PlaylistDrawer';
import { FeedHeader } from './header/FeedHeader';
import { ActionRail } from './rail/ActionRail';

const noop = () => {};
const COLORS = [palette.windstorm, palette['banana-republic'], palette['strawberry-field'], palette.lotion];
const NAMES = ['全部', '清晨短札', '山中一年：四季里的二十四封长信', '器物', '问答'];

const playlists = Array.from(
  { length: 12 },
  (_, id): ArchivePlaylist => ({
    id,
    nameZh: NAMES[id % NAMES.length] ?? '',
    nameEn: '',
    isSerial: true,
    color: COLORS[id % COLORS.length] ?? '',
    itemCount: 7 ** (id % 5),
  }),
);

const episodes = Array.from(
  { length: 200 },
  (_, index): ArchiveItem => ({
    id: 200 - index,
    title: index % 3 ? '雨后' : '一封写给很久以后的信，关于怎样把灯留到天亮',
    access: 'free',
    watchSources: [],
    defaultProvider: null,
    links: { video: null, script: null, blog: null, wechat: null },
    playlist: { id: 1, nameZh: '清晨短札', color: palette.windstorm, isSerial: true },
    episodeNumber: 200 - index,
    publishedAt: '2026-02-01T08:00:00Z',
  }),
);

/** A fullscreen video on a phone in portrait, as large as the gallery allows. */
const FULLSCREEN = { width: 328, height: 700 };

const VIDEO_COLORS = [
  ['#ffffff', palette['banana-republic'], '#ffffff'],
  [palette.noir, '#000000', palette.assassin],
] as const;

const SampleVideo = ({
  colors,
  children,
}: {
  colors: (typeof VIDEO_COLORS)[number];
  children: ReactNode;
}) => (
  <Gradient colors={colors} style={{ height: '100%', overflow: 'hidden' }}>
    {children}
  </Gradient>
);

function Content() {
  const [open, setOpen] = useState<'playlists' | 'episodes' | 'panel'>();
  const [playlist, setPlaylist] = useState(2);
  const [episode, setEpisode] = useState(40);
  const close = () => setOpen(undefined);
  const picker = { items: episodes, activeIndex: episode, onSelect: setEpisode, onClose: close };
  const actions = {
    playlistColor: playlists[playlist]?.color ?? '',
    playlistName: playlists[playlist]?.nameZh ?? '',
    onOpenComments: noop,
    onShare: noop,
  };
  return (
    <ThemeScope forceDark>
      {VIDEO_COLORS.map((colors, index) => (
        <View key={colors[1]} style={{ height: 420 }}>
          <SampleVideo colors={colors}>
            <FeedHeader
              playlists={playlists}
              index={playlist}
              onGo={setPlaylist}
              onOpenDrawer={() => setOpen('playlists')}
            />
            <ActionRail
              {...actions}
              commentCount={index === 0 ? 12345 : null}
              onAskAi={index === 0 ? noop : undefined}
              onOpenEpisodes={() => setOpen('episodes')}
              top={96}
              isOverVideo
            />
          </SampleVideo>
        </View>
      ))}
      <View style={FULLSCREEN}>
        <View style={rotatedStageStyle({ container: FULLSCREEN, window: FULLSCREEN, rotation: ROTATION })}>
          <SampleVideo colors={VIDEO_COLORS[0]}>
            <EpisodeDrawer
              visible={open === 'panel'}
              inline
              rotation={ROTATION}
              order="asc"
              totalItems={240}
              {...picker}
            />
            <ActionRail
              {...actions}
              commentCount={7}
              onOpenEpisodes={() => setOpen('panel')}
              top={40}
              isOverVideo
            />
          </SampleVideo>
        </View>
      </View>
      <PlaylistDrawer
        visible={open === 'playlists'}
        playlists={playlists}
        activeIndex={playlist}
        onSelect={setPlaylist}
        onClose={close}
      />
      <EpisodeDrawer
        visible={open === 'episodes'}
        totalItems={240}
        after={{ hasMore: true, isLoading: true, load: noop }}
        onToggleOrder={noop}
        {...picker}
      />
    </ThemeScope>
  );
}

export const feed: GallerySection = { title: 'Video feed', Content };
