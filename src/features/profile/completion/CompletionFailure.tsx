import { StyleSheet, View } from 'react-native';
import { isApiError } from '@/core/operations';
import { useSingleAction } from '@/ui/form';
import { Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { useTheme } from '@/ui/theme';
import { checkProfileCompletion } from './profileCompletion';
import { SignOutLink } from './SignOutLink';

/** A message waits, and nobody knows what its writer's profile lacks. */
export function CompletionFailure({ error }: { error: unknown }) {
  const { spacing } = useTheme();
  const { run } = useSingleAction();
  const requestId = isApiError(error) ? error.requestId : null;
  return (
    <View style={[styles.page, { padding: spacing.pageMargin, gap: spacing[3] }]}>
      <Text role="headline" align="center">
        暂时无法确认消息资料
      </Text>
      <Text tone="secondary" align="center">
        网络失败或服务端资料仍在同步。不会发送或丢弃你的消息，请稍后重试。
      </Text>
      {requestId ? <Text role="micro" tone="tertiary">{`请求号 ${requestId}`}</Text> : null}
      <ActionButton
        label="重新检查"
        onPress={() => run(async () => void (await checkProfileCompletion().catch(() => {})))}
      />
      <SignOutLink />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, alignItems: 'center', justifyContent: 'center' } });
