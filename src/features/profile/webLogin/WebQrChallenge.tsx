import { usePublicQuery, useUserQuery } from '@/core/serverQueries';
import { ErrorState, ServerView } from '@/ui/state';
import { HOME } from './home';
import { WebQrConfirmation } from './WebQrConfirmation';
import { isOver, webQrErrorMessage } from './webQrErrorMessage';

interface WebQrChallengeProps {
  transactionId: string;
  /** Goes on to the next code. */
  onContinue: () => void;
  /** The server has taken the decision, which the message tells. */
  onFinished: (message: string) => void;
}

/** Looks up which browser asks, and lets the user decide. */
export function WebQrChallenge({ transactionId, onContinue, onFinished }: WebQrChallengeProps) {
  const { data: capabilities } = usePublicQuery('getAuthCapabilities');
  const inspection = useUserQuery('inspectWebQrLoginChallenge', {
    params: { transactionId },
    enabled: capabilities?.webQrLogin === true,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
  });
  if (capabilities && !capabilities.webQrLogin)
    return <ErrorState title="网页扫码登录暂不可用" action={HOME} />;
  return (
    <ServerView
      query={inspection}
      loading="确认网页登录请求"
      failed={(error) => ({
        title: webQrErrorMessage(error, '无法确认这个网页登录请求'),
        hint: undefined,
        canRetry: !isOver(error),
        action: isOver(error) ? { label: '继续扫描', onPress: onContinue } : HOME,
      })}
    >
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
