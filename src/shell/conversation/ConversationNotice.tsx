import { StyleSheet } from 'react-native';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { Icon, Pressable44, Surface, Text } from '@/ui/primitives';
import { CloudOffIcon, RotateLeftIcon } from '@/ui/primitives/icons';
import type { ServerQuery } from '@/ui/state/serverQuery';
import { STALE_TEXTS } from '@/ui/state/serverQuery';
import { useStaleness } from '@/ui/state/useStaleness';
import { minHitTarget, spacing, useTheme } from '@/ui/theme';

const WORDS = { ...STALE_TEXTS, retrying: '正在重新获取最新消息…' };

/** A line above the messages while they may be stale. */
export function ConversationNotice({ query }: { query: ServerQuery }) {
  const { colors } = useTheme();
  const { reason, isRetrying, canRetry } = useStaleness(query);
  const { pending, run } = useSingleAction();
  if (!reason && !pending) return null;
  const isOffline = reason === 'offline';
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
      <Text inLiveRegion role="caption" tone={tone} style={styles.texts}>
        {WORDS[isRetrying || !reason ? 'retrying' : reason]}
      </Text>
      {canRetry ? (
        <Pressable44
          accessibilityLabel="重试"
          onPress={() => run(async () => void (await query.refetch()))}
          style={styles.retry}
        >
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
  texts: { flex: 1 },
  retry: {
    minWidth: minHitTarget,
    minHeight: minHitTarget,
    justifyContent: 'center',
    alignItems: 'flex-end',
  },
});
