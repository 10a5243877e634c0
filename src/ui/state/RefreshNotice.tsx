import { StyleSheet } from 'react-native';
import { useBottomInset } from '@/ui/hooks';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { minHitTarget, spacing } from '@/ui/theme';
import { type ServerPages, type ServerQuery, STALE_TEXTS } from './serverQuery';
import { useStaleness } from './useStaleness';

interface RefreshNoticeProps {
  query: ServerQuery & Partial<ServerPages>;
  /** Replaces the usual text. */
  offlineLabel?: string;
}

/** Says that the data above may be stale. It is shown below the data, so that the data does not move. */
export function RefreshNotice({ query, offlineLabel = STALE_TEXTS.offline }: RefreshNoticeProps) {
  const inset = useBottomInset();
  const { reason, canRetry } = useStaleness(query);
  if (!reason) return null;
  return (
    <Surface level="surface" hairline="top" style={[styles.line, { paddingBottom: inset }]}>
      <Text role="caption" tone="secondary" accessibilityLiveRegion="polite" style={styles.text}>
        {reason === 'offline' ? offlineLabel : STALE_TEXTS[reason]}
      </Text>
      {canRetry ? (
        <Pressable44 style={styles.retry} onPress={() => query.refetch()}>
          <Text role="caption" tone="link">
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
    justifyContent: 'center',
    gap: spacing[3],
    paddingHorizontal: spacing.pageMargin,
  },
  text: { flexShrink: 1, paddingVertical: spacing[2] },
  retry: { justifyContent: 'center', minWidth: minHitTarget, minHeight: minHitTarget },
});
