import { StyleSheet } from 'react-native';
import { useIsOnline } from '@/ui/hooks';
import { Icon, Pressable44, Surface, Text } from '@/ui/primitives';
import { CloudOffIcon, RotateLeftIcon } from '@/ui/primitives/icons';
import type { ServerQuery } from '@/ui/state';
import { staleness } from '@/ui/state/serverQuery';
import { useQuietRetry } from '@/ui/state/useQuietRetry';
import { minHitTarget, spacing, useTheme } from '@/ui/theme';

const WORDS = {
  offline: '离线 · 显示的是最近内容',
  failed: '刷新失败，显示的是最近内容',
  retrying: '正在重新获取最新消息…',
};

/** One line over the messages while they may be old. */
export function ConversationNotice({ query }: { query: ServerQuery }) {
  const { colors } = useTheme();
  const isOnline = useIsOnline();
  const reason = staleness(query, isOnline);
  useQuietRetry(query, reason === 'offline' && isOnline);
  if (!reason) return null;
  const isOffline = reason === 'offline';
  const isRetrying = query.isFetching && isOnline;
  const tone = isOffline ? 'onOfflineBar' : 'secondary';
  return (
    <Surface
      level="surface"
      accessibilityRole="summary"
      accessibilityLiveRegion="polite"
      testID="dm-conversation-stale-notice"
      style={[styles.line, isOffline && { backgroundColor: colors['offline.bar.bg'] }]}
    >
      <Icon
        icon={isOffline ? CloudOffIcon : RotateLeftIcon}
        size={16}
        color={colors[isOffline ? 'offline.bar.text' : 'link']}
      />
      <Text role="caption" tone={tone} style={styles.words}>
        {isRetrying ? WORDS.retrying : WORDS[reason]}
      </Text>
      {isOnline && !isRetrying ? (
        <Pressable44 accessibilityLabel="重试" onPress={() => query.refetch()} style={styles.retry}>
          <Text role="caption" tone={isOffline ? 'onOfflineBar' : 'link'}>
            重试
          </Text>
        </Pressable44>
      ) : null}
    </Surface>
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing[2],
    minHeight: minHitTarget,
    paddingHorizontal: spacing.pageMargin,
  },
  words: { flex: 1 },
  retry: {
    minWidth: minHitTarget,
    minHeight: minHitTarget,
    justifyContent: 'center',
    alignItems: 'flex-end',
  },
});
