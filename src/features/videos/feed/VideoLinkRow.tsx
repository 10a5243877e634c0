import { Linking, StyleSheet, View } from 'react-native';
import type { ArchiveItem, ArchiveWatchSource, WatchProvider } from '@/core/contract/records/videos';
import { authorizeVideoWatchSource } from '@/shell/links/outboundLinks';
import { reportBlockedExternalLink } from '@/shell/links/reportBlockedExternalLink';
import { Icon, type IconGlyph, Pressable44, Text } from '@/ui/primitives';
import { BookOpenIcon, ExternalLinkIcon } from '@/ui/primitives/icons';
import { palette, radius, spacing } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';
import { hasScriptDestination, orderWatchSources } from './videoLinks';

const PROVIDER_LABELS: Record<WatchProvider, string> = { youtube: 'YouTube', bilibili: 'B站' };

interface VideoLinkRowProps {
  item: ArchiveItem;
  preferredProvider: WatchProvider | null;
  onReadScript: () => void;
}

/** Links to other platforms that have the video, and to its transcript. */
export function VideoLinkRow({ item, preferredProvider, onReadScript }: VideoLinkRowProps) {
  const sources = orderWatchSources(item, preferredProvider);
  const hasScript = hasScriptDestination(item);
  if (sources.length === 0 && !hasScript) return null;
  return (
    <View style={styles.row}>
      {sources.map((source) => (
        <WatchLink key={`${source.provider}:${source.videoId}`} source={source} />
      ))}
      {hasScript ? (
        <VideoLink
          icon={BookOpenIcon}
          label="阅读脚本"
          accessibilityLabel={`阅读${item.title}的脚本`}
          onPress={onReadScript}
        />
      ) : null}
    </View>
  );
}

function WatchLink({ source }: { source: ArchiveWatchSource }) {
  const label = PROVIDER_LABELS[source.provider];
  const decision = authorizeVideoWatchSource(source);
  const isAllowed = decision.kind === 'allow';
  const open = () => {
    if (decision.kind === 'allow') {
      // Opens the platform's own app if it is installed.
      Linking.openURL(decision.url).catch(() => showToast(`${label} 打开失败`));
      return;
    }
    reportBlockedExternalLink('video', decision.reason);
    showToast(`${label} 链接未通过安全校验`);
  };
  return (
    <VideoLink
      icon={ExternalLinkIcon}
      label={isAllowed ? label : `${label} 不可用`}
      accessibilityRole={isAllowed ? 'link' : 'button'}
      accessibilityLabel={isAllowed ? `在 ${label} 观看` : `${label} 链接不可用`}
      onPress={open}
    />
  );
}

interface VideoLinkProps {
  icon: IconGlyph;
  label: string;
  accessibilityLabel: string;
  accessibilityRole?: 'link' | 'button';
  onPress: () => void;
}

function VideoLink({ icon, label, ...rest }: VideoLinkProps) {
  return (
    <Pressable44 {...rest} hitSlop={TOUCH_SLOP}>
      <View style={styles.link}>
        <Icon icon={icon} size={22} tone="link" />
        <Text role="callout" tone="link">
          {label}
        </Text>
      </View>
    </Pressable44>
  );
}

/** Makes the touch area of a single line of text high enough. */
const TOUCH_SLOP = { top: 13, bottom: 13, left: 10, right: 10 };

const styles = StyleSheet.create({
  /** The distance of two lines keeps their touch areas apart. */
  row: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 24, rowGap: 22, pointerEvents: 'box-none' },
  /** The link is in line with the title above, and only its background extends beyond it. */
  link: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing[1],
    margin: -4,
    marginHorizontal: -8,
    padding: 4,
    paddingHorizontal: 8,
    borderRadius: radius.pill,
    // Blue text would be hard to read on a bright video.
    backgroundColor: `${palette.sooty}cc`,
  },
});
