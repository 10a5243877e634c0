import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ArchivePlaylist } from '@/core/contract/records/videos';
import { useFontScale } from '@/ui/hooks';
import { Icon, Pressable44, Surface, Text } from '@/ui/primitives';
import { CheckIcon } from '@/ui/primitives/icons';
import { swipeToCloseStyle } from '@/ui/sheets/swipeToCloseStyle';
import { spacing, useTheme } from '@/ui/theme';
import { SheetShell } from './SheetShell';
import { scrollsByWheel } from './scrollsByWheel';

interface PlaylistDrawerProps {
  visible: boolean;
  playlists: ArchivePlaylist[];
  activeIndex: number;
  onSelect: (index: number) => void;
  onClose: () => void;
}

export function PlaylistDrawer({ visible, playlists, activeIndex, onSelect, onClose }: PlaylistDrawerProps) {
  const list = useRef<FlashListRef<ArchivePlaylist>>(null);
  const height = useCardHeight();
  return (
    <SheetShell visible={visible} title="合集" onClose={onClose}>
      <View style={[styles.list, { height }]}>
        <FlashList
          {...scrollsByWheel}
          ref={list}
          horizontal
          data={playlists}
          keyExtractor={({ id }) => String(id)}
          onLoad={() =>
            list.current?.scrollToIndex({ index: activeIndex, animated: false, viewPosition: 0.5 })
          }
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={[styles.content, swipeToCloseStyle]}
          ItemSeparatorComponent={Gap}
          renderItem={({ item, index }) => (
            <PlaylistCard
              playlist={item}
              height={height}
              current={index === activeIndex}
              onPress={() => {
                onSelect(index);
                onClose();
              }}
            />
          )}
        />
      </View>
    </SheetShell>
  );
}

interface PlaylistCardProps {
  playlist: ArchivePlaylist;
  height: number;
  current: boolean;
  onPress: () => void;
}

function PlaylistCard({ playlist, height, current, onPress }: PlaylistCardProps) {
  const label = `${playlist.nameZh}，${playlist.itemCount} 条`;
  return (
    <Pressable44
      accessibilityRole="radio"
      accessibilityState={{ selected: current }}
      aria-checked={current}
      accessibilityLabel={current ? `${label}，当前合集` : label}
      onPress={onPress}
    >
      <Surface
        level={current ? 'surface3.warm' : 'surface'}
        hairline="all"
        radius="card"
        style={[styles.card, { height }]}
      >
        <View style={[styles.bar, { backgroundColor: playlist.color }]} />
        <Text role="callout" numberOfLines={1}>
          {playlist.nameZh}
        </Text>
        <Text role="micro" tone="secondary" tabular>
          {playlist.itemCount} 条
        </Text>
        {current ? <Icon icon={CheckIcon} size={16} style={styles.tick} /> : null}
      </Surface>
    </Pressable44>
  );
}

const Gap = () => <View style={{ width: spacing[2] }} />;

const CARD_HEIGHT = 86;

/** Large text needs higher cards. */
function useCardHeight(): number {
  const { dynamicType, typography } = useTheme();
  const growth = Math.min(useFontScale(), dynamicType.uiMaxScale) - 1;
  return (
    CARD_HEIGHT + Math.max(0, growth) * (typography('callout').lineHeight + typography('micro').lineHeight)
  );
}

const styles = StyleSheet.create({
  list: { marginTop: spacing[2], marginBottom: spacing[4] },
  content: { paddingHorizontal: spacing.pageMargin },
  card: {
    // Keeps part of the next card visible on the narrowest phones.
    maxWidth: 296,
    justifyContent: 'center',
    gap: spacing[1],
    paddingHorizontal: spacing[4],
  },
  tick: { position: 'absolute', top: spacing[2], right: spacing[2] },
  bar: { width: 20, height: 4, borderRadius: 2, marginBottom: spacing[1] },
});
