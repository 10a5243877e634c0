import { SafeAreaView } from 'react-native-safe-area-context';
import { isApiError } from '@/core/operations';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { ErrorState } from '@/ui/state';
import { checkProfileCompletion } from './profileCompletion';
import { SignOutLink } from './SignOutLink';

/**
 * Shown when the server has rejected a message because the profile is incomplete, and it is unknown what is missing.
 */
export function CompletionFailure({ error }: { error: unknown }) {
  const { run } = useSingleAction();
  return (
    <SafeAreaView edges={['top', 'bottom']} style={{ flex: 1 }}>
      <ErrorState
        title="暂时无法确认消息资料"
        hint="网络失败或服务端资料仍在同步。不会发送或丢弃你的消息，请稍后重试。"
        requestId={isApiError(error) ? error.requestId : null}
        retryLabel="重新检查"
        onRetry={() => run(async () => void (await checkProfileCompletion().catch(() => {})))}
      />
      <SignOutLink />
    </SafeAreaView>
  );
}
