import { View } from 'react-native';
import { Pressable44, Text } from '@/ui/primitives';
import { minHitTarget } from '@/ui/theme';
import type { OlderMessages } from './useThread';

/** Shown above the oldest loaded message. */
export function OlderMessagesStatus({ state, onRetry }: { state: OlderMessages; onRetry: () => void }) {
  if (state === 'none' || state === 'idle') return null;
  return (
    <View style={{ minHeight: 52, alignItems: 'center', justifyContent: 'center' }}>
      {state === 'loading' ? (
        <Text role="caption" tone="secondary" accessibilityLiveRegion="polite">
          正在加载更早消息…
        </Text>
      ) : (
        <Pressable44 onPress={onRetry} style={{ minHeight: minHitTarget, justifyContent: 'center' }}>
          <Text role="caption" tone="link" accessibilityLiveRegion="polite">
            更早消息加载失败，请再次下拉
          </Text>
        </Pressable44>
      )}
    </View>
  );
}
