import { useState } from 'react';
import { Linking } from 'react-native';
import { authorizeZenYoutubeSource } from '@/shell/links/outboundLinks';
import { buildZenShareUrl } from '@/shell/links/webPages';
import { sharePublicPage, waitForOwnedModalDismissal } from '@/shell/share';
import { ExternalLinkIcon, ShareIcon, SkipForwardIcon, UndoIcon } from '@/ui/primitives/icons';
import { BottomSheet } from '@/ui/sheets/BottomSheet';
import { SheetRow } from '@/ui/sheets/SheetRow';
import { showToast } from '@/ui/toastStore';
import type { ZenTrackRow } from './playlist';

interface TrackActionsSheetProps {
  /** The track that the sheet is open for; null when it is closed. */
  row: ZenTrackRow | null;
  /** Whether it was opened from the list of skipped tracks. */
  skipped?: boolean;
  onClose: () => void;
  onClosed: () => void;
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
  // A failure needs no message: the user sees that no sheet has opened.
  await sharePublicPage({ title, url }).catch(() => {});
}

export function TrackActionsSheet({
  row,
  skipped = false,
  onClose,
  onClosed,
  onSkip,
  onRestore,
}: TrackActionsSheetProps) {
  // Keep showing the track while the sheet closes.
  const [shown, setShown] = useState(row);
  if (row && row !== shown) setShown(row);
  if (!shown) return null;
  const youtubeLink = youtubeLinkOf(shown);
  return (
    <BottomSheet title={shown.title} visible={row !== null} onClose={onClose} onClosed={onClosed}>
      {skipped ? (
        <SheetRow icon={UndoIcon} label="恢复此曲" onPress={() => onRestore(shown.id)} />
      ) : (
        <SheetRow icon={SkipForwardIcon} label="永久跳过此曲" onPress={() => onSkip(shown.id)} />
      )}
      {youtubeLink ? (
        <SheetRow
          icon={ExternalLinkIcon}
          label="在 YouTube 打开"
          onPress={() =>
            Linking.openURL(youtubeLink)
              .catch(() => showToast('无法打开链接'))
              .finally(onClose)
          }
        />
      ) : null}
      <SheetRow
        icon={ShareIcon}
        label="分享"
        onPress={() => {
          onClose();
          shareTrack(shown);
        }}
      />
    </BottomSheet>
  );
}
