import { ActivityIndicator, View } from 'react-native';
import { Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import { ActionButton } from './ActionButton';
import type { StateAction } from './EmptyState';

interface ListEndProps {
  state: 'loading' | 'failed' | 'more' | 'end' | null;
  /** Shown below the very last row. */
  endLabel?: string;
  endAction?: StateAction;
  onMore: () => void;
}

/** Shows below the rows whether there are more of them. */
export function ListEnd({ state, endLabel, endAction, onMore }: ListEndProps) {
  const { colors, spacing } = useTheme();
  if (!state || (state === 'end' && !endLabel)) return null;
  return (
    <View style={{ alignItems: 'center', gap: spacing[2], padding: spacing[4] }}>
      {state === 'loading' ? (
        <ActivityIndicator accessibilityLabel="正在加载更多" color={colors['text.secondary']} />
      ) : null}
      {state === 'failed' ? (
        <Text role="caption" tone="secondary" align="center" accessibilityLiveRegion="polite">
          加载更多失败了。
        </Text>
      ) : null}
      {state === 'end' ? (
        <Text role="caption" tone="tertiary" align="center" tabular>
          {endLabel}
        </Text>
      ) : null}
      {state === 'end' && endAction ? <ActionButton variant="quiet" {...endAction} /> : null}
      {state === 'failed' || state === 'more' ? (
        <ActionButton variant="quiet" label={state === 'failed' ? '重试' : '加载更多'} onPress={onMore} />
      ) : null}
    </View>
  );
}
