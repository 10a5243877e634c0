import { StyleSheet, View } from 'react-native';
import { Text } from '@/ui/primitives';
import { ListIcon, ShareIcon, SparklesIcon, SpeechBubbleIcon } from '@/ui/primitives/icons';
import { radius, spacing, useTheme } from '@/ui/theme';
import type { ContentRotation } from '../../player/rotation/gravityRotation';
import { RailButton, railItemStyle } from './RailButton';
import { SleepTimerRailItem } from './SleepTimerRailItem';

interface ActionRailProps {
  playlistColor: string;
  playlistName: string;
  /** Null until it has loaded. */
  commentCount: number | null;
  onOpenComments: () => void;
  /** Missing while the AI features are off. */
  onAskAi?: () => void;
  onShare: () => void;
  onOpenEpisodes: () => void;
  /** Whether there is enough space to show the playlist's colour. */
  hasSwatch?: boolean;
  /** The actions are on top of the video, not below it. */
  isOverVideo?: boolean;
  /** The rotation of the fullscreen video below. */
  rotation?: ContentRotation;
  /** Distances from the edges of the page. */
  top: number;
  right?: number;
  bottom?: number;
  hidden?: boolean;
}

/** The actions for a video, in a column at its right. */
export function ActionRail({
  playlistColor,
  playlistName,
  commentCount,
  onOpenComments,
  onAskAi,
  onShare,
  onOpenEpisodes,
  hasSwatch = true,
  isOverVideo = false,
  rotation,
  top,
  right = 8,
  bottom = 0,
  hidden = false,
}: ActionRailProps) {
  const { colors } = useTheme();
  const count = commentCount === null ? '' : String(commentCount);
  return (
    <View
      testID="video-action-rail"
      style={[styles.column, { top, right, bottom: bottom + spacing[3] }, hidden && styles.hidden]}
    >
      <View style={[styles.items, isOverVideo && { backgroundColor: colors['caption.overlay'] }]}>
        {hasSwatch ? (
          <View
            accessible
            accessibilityRole="image"
            accessibilityLabel={`当前合集 ${playlistName}`}
            style={railItemStyle}
          >
            <View style={[styles.swatch, { backgroundColor: playlistColor }]} />
            <Text role="micro" numberOfLines={1}>
              合集
            </Text>
          </View>
        ) : null}
        <RailButton
          icon={SpeechBubbleIcon}
          caption={count || '评论'}
          a11y={count ? `评论，${count} 条` : '评论'}
          onPress={onOpenComments}
        />
        {onAskAi ? <RailButton icon={SparklesIcon} caption="问 AI" a11y="问 AI" onPress={onAskAi} /> : null}
        <RailButton icon={ShareIcon} caption="分享" a11y="分享本期公开链接" onPress={onShare} />
        <RailButton icon={ListIcon} caption="选集" a11y="打开本合集选集" onPress={onOpenEpisodes} />
        {/* Its dialog closes when the video enters fullscreen. There, it would not be rotated like the video. */}
        {hidden ? null : <SleepTimerRailItem rotation={rotation} />}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  // On a short page, the buttons extend over the video above, and not beyond the bottom of the page.
  column: { position: 'absolute', justifyContent: 'flex-end' },
  hidden: { display: 'none' },
  items: { flexGrow: 1, borderRadius: radius.sheet },
  swatch: { width: 24, height: 24, borderRadius: 12 },
});
