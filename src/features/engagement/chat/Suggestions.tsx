import { StyleSheet, View } from 'react-native';
import type { PageRef } from '@/core/content/pageRef';
import { usePublicQuery } from '@/core/serverQueries';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { LoadingState } from '@/ui/state';
import { useRetryUntilLoaded } from '@/ui/state/useRetryUntilLoaded';
import { minHitTarget, spacing } from '@/ui/theme';

const FRESH_MS = 600_000;

interface SuggestionsProps {
  page: PageRef;
  isSignedIn: boolean;
  onAsk: (question: string) => void;
}

export function Suggestions({ page, isSignedIn, onAsk }: SuggestionsProps) {
  const { data, isLoading } = useRetryUntilLoaded(
    usePublicQuery('getPageChatSuggestions', { params: page, staleTime: FRESH_MS }),
  );
  if (isLoading) return <LoadingState label="加载建议" rows={3} />;
  if (!data?.suggestions.length) return null;
  return (
    <View style={styles.block}>
      <Text role="caption" tone="secondary">
        关于这期视频，你可以问
      </Text>
      {data.suggestions.map((suggestion) => (
        <Pressable44
          key={suggestion}
          accessibilityLabel={`提问：${suggestion}`}
          onPress={() => onAsk(suggestion)}
        >
          <Surface level="surface" radius="card" hairline="all" style={styles.chip}>
            <Text role="callout">{suggestion}</Text>
          </Surface>
        </Pressable44>
      ))}
      {isSignedIn ? null : (
        <Text role="caption" tone="secondary">
          点击任一条建议 → 登录后继续
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  block: {
    alignItems: 'flex-start',
    gap: spacing[2],
    paddingHorizontal: spacing.pageMargin,
    paddingVertical: spacing[2],
  },
  chip: {
    minHeight: minHitTarget,
    justifyContent: 'center',
    paddingVertical: spacing[2],
    paddingHorizontal: spacing[3],
  },
});
