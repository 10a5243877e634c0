import { usePublicQuery, useUserQuery } from '@/core/serverQueries';
import { ErrorState, type ErrorTexts, QueryStatus, ServerView, type StateAction } from '@/ui/state';
import { WebQrConfirmation } from './WebQrConfirmation';
import { isRequestClosed, webQrErrorMessage } from './webQrErrorMessage';

interface WebQrChallengeProps {
  transactionId: string;
  /** The button below an error message, unless this web sign-in is over: then the user can continue scanning. */
  exitAction: StateAction;
  /** Continues scanning. */
  onContinue: () => void;
  /** Called with a message when the server has recorded the decision. */
  onFinished: (message: string) => void;
}

const LOADING = '确认网页登录请求';

/** Loads the details of a web sign-in, and lets the user decide. */
export function WebQrChallenge({ transactionId, exitAction, onContinue, onFinished }: WebQrChallengeProps) {
  const capabilities = usePublicQuery('getAuthCapabilities');
  const isOffered = capabilities.data?.webQrLogin === true;
  const inspection = useUserQuery('inspectWebQrLoginChallenge', {
    params: { transactionId },
    enabled: isOffered,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
  });
  const explain = (error: unknown): ErrorTexts => ({
    title: webQrErrorMessage(error, '无法确认这个网页登录请求'),
    hint: undefined,
    canRetry: !isRequestClosed(error),
    action: isRequestClosed(error) ? { label: '继续扫描', onPress: onContinue } : exitAction,
  });
  if (!capabilities.data) {
    return <QueryStatus query={capabilities} loading={LOADING} failed={explain} />;
  }
  if (!isOffered) {
    return (
      <ErrorState title="网页扫码登录暂不可用" onRetry={() => capabilities.refetch()} action={exitAction} />
    );
  }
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
