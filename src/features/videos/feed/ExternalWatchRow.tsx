import { Linking, StyleSheet, View } from 'react-native';
import type { ArchiveItem, ArchiveWatchSource, WatchProvider } from '@/core/contract/records/videos';
import { authorizeVideoWatchSource } from '@/shell/links/outboundLinks';
import { reportBlockedExternalLink } from '@/shell/links/reportBlockedExternalLink';
import { Icon, Pressable44, Text } from '@/ui/primitives';
import { ExternalLinkIcon } from '@/ui/primitives/icons';
import { useTheme } from '@/ui/theme';
import { showToast } from '@/ui/toastStore';
import { orderWatchSources } from './videoLinks';

const PROVIDER_LABELS: Record<WatchProvider, string> = { youtube: 'YouTube', bilibili: 'B站' };

/** Makes the touch area of a single line of text high enough. */
const TOUCH_SLOP = { top: 13, bottom: 13, left: 8, right: 8 };

/** Links to other platforms that have the video. */
export function ExternalWatchRow({
  item,
  preferred,
}: {
  item: ArchiveItem;
  preferred: WatchProvider | null;
}) {
  const { spacing } = useTheme();
  const sources = orderWatchSources(item, preferred);
  if (sources.length === 0) return null;
  return (
    <View style={[styles.row, { columnGap: spacing[4], rowGap: spacing[2] }]}>
      {sources.map((source) => (
        <WatchLink key={`${source.provider}:${source.videoId}`} source={source} />
      ))}
    </View>
  );
}

function WatchLink({ source }: { source: ArchiveWatchSource }) {
  const { spacing } = useTheme();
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
    <Pressable44
      accessibilityRole={isAllowed ? 'link' : 'button'}
      accessibilityLabel={isAllowed ? `在 ${label} 观看` : `${label} 链接不可用`}
      hitSlop={TOUCH_SLOP}
      onPress={open}
      style={[styles.link, { gap: spacing[1] }]}
    >
      <Icon icon={ExternalLinkIcon} size={22} tone="link" />
      <Text role="callout" tone="link">
        {isAllowed ? label : `${label} 不可用`}
      </Text>
    </Pressable44>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  link: { flexDirection: 'row', alignItems: 'center' },
});
