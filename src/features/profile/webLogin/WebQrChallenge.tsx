import { usePublicQuery, useUserQuery } from '@/core/serverQueries';
import { ErrorState, type FailureWords, QueryStatus, ServerView, type StateAction } from '@/ui/state';
import { WebQrConfirmation } from './WebQrConfirmation';
import { isOver, webQrErrorMessage } from './webQrErrorMessage';

interface WebQrChallengeProps {
  transactionId: string;
  /** Shown when the user cannot decide. */
  wayOut: StateAction;
  /** Continues scanning. */
  onContinue: () => void;
  /** Called with a message when the server has recorded the decision. */
  onFinished: (message: string) => void;
}

const LOADING = '确认网页登录请求';

/** Loads the details of a web sign-in, and lets the user decide. */
export function WebQrChallenge({ transactionId, wayOut, onContinue, onFinished }: WebQrChallengeProps) {
  const capabilities = usePublicQuery('getAuthCapabilities');
  const isOffered = capabilities.data?.webQrLogin === true;
  const inspection = useUserQuery('inspectWebQrLoginChallenge', {
    params: { transactionId },
    enabled: isOffered,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
  });
  const explain = (error: unknown): FailureWords => ({
    title: webQrErrorMessage(error, '无法确认这个网页登录请求'),
    hint: undefined,
    canRetry: !isOver(error),
    action: isOver(error) ? { label: '继续扫描', onPress: onContinue } : wayOut,
  });
  if (!capabilities.data) {
    return <QueryStatus query={capabilities} loading={LOADING} failed={explain} />;
  }
  if (!isOffered) return <ErrorState title="网页扫码登录暂不可用" action={wayOut} />;
  return (
    <ServerView query={inspection} loading={LOADING} failed={explain}>
      {(data) => (
        <WebQrConfirmation
          transactionId={transactionId}
          inspection={data}
          onContinue={onContinue}
          onFinished={onFinished}
        />
      )}
    </ServerView>
  );
}
