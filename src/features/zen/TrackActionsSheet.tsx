import { Linking, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { authorizeZenYoutubeSource } from '@/shell/links/outboundLinks';
import { buildZenShareUrl } from '@/shell/links/webPages';
import { sharePublicPage, waitForOwnedModalDismissal } from '@/shell/share';
import { Icon, type IconGlyph, Pressable44, Scrim, SheetSurface, Text } from '@/ui/primitives';
import { ExternalLinkIcon, ShareIcon, SkipForwardIcon, UndoIcon } from '@/ui/primitives/icons';
import { OverlayModal } from '@/ui/sheets/OverlayModal';
import { useTheme } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';
import type { ZenTrackRow } from './playlist';
import { MODAL_EDGE_TO_EDGE } from './presentation';

interface TrackActionsSheetProps {
  /** The track it is open for. */
  row: ZenTrackRow | null;
  /** Opened from among the skipped tracks. */
  skipped?: boolean;
  onClose: () => void;
  onSkip: (trackId: string) => void;
  onRestore: (trackId: string) => void;
}

function youtubeLinkOf({ youtubeVideoId, youtubeWatchUrl, youtubeUrl }: ZenTrackRow): string | null {
  if (!youtubeVideoId) return null;
  for (const url of [youtubeWatchUrl, youtubeUrl]) {
    const decision = url && authorizeZenYoutubeSource({ videoId: youtubeVideoId, url });
    if (decision && decision.kind === 'allow') return decision.url;
  }
  return null;
}

async function shareTrack({ title, episodeLabel }: ZenTrackRow) {
  const url = buildZenShareUrl(episodeLabel);
  if (!url) {
    showToast('这首内容暂时无法分享');
    return;
  }
  await waitForOwnedModalDismissal();
  // Whoever does not see the system's sheet tries again.
  await sharePublicPage({ title, url }).catch(() => {});
}

export function TrackActionsSheet({
  row,
  skipped = false,
  onClose,
  onSkip,
  onRestore,
}: TrackActionsSheetProps) {
  const { spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  if (!row) return null;
  const youtubeLink = youtubeLinkOf(row);
  return (
    <OverlayModal
      {...MODAL_EDGE_TO_EDGE}
      accessibilityLabel={row.title}
      visible
      transparent
      animationType="fade"
      onRequestClose={onClose}
    >
      <View style={styles.screen}>
        <Scrim accessibilityLabel="关闭操作面板" onPress={onClose} />
        <SheetSurface style={{ gap: spacing[2], padding: spacing[4], paddingBottom: spacing[4] + bottom }}>
          <Text role="headline" numberOfLines={2}>
            {row.title}
          </Text>
          {skipped ? (
            <Row icon={UndoIcon} label="恢复此曲" onPress={() => onRestore(row.id)} />
          ) : (
            <Row icon={SkipForwardIcon} label="永久跳过此曲" onPress={() => onSkip(row.id)} />
          )}
          {youtubeLink ? (
            <Row
              icon={ExternalLinkIcon}
              label="在 YouTube 打开"
              onPress={() =>
                Linking.openURL(youtubeLink)
                  .catch(() => showToast('无法打开链接'))
                  .finally(onClose)
              }
            />
          ) : null}
          <Row
            icon={ShareIcon}
            label="分享"
            onPress={() => {
              onClose();
              shareTrack(row);
            }}
          />
        </SheetSurface>
      </View>
    </OverlayModal>
  );
}

interface RowProps {
  icon: IconGlyph;
  label: string;
  onPress: () => void;
}

function Row({ icon, label, onPress }: RowProps) {
  const { components, spacing } = useTheme();
  return (
    <Pressable44
      accessibilityLabel={label}
      onPress={onPress}
      style={[styles.row, { gap: spacing[3], minHeight: components.listItem.height }]}
    >
      <Icon icon={icon} size={22} tone="secondary" />
      <Text>{label}</Text>
    </Pressable44>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end' },
  row: { flexDirection: 'row', alignItems: 'center' },
});
