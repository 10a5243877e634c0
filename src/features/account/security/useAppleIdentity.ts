import { useState } from 'react';
import type { AuthMethods } from '@/core/contract/records/security';
import { useUserQuery } from '@/core/serverQueries';
import { useCurrentUserId } from '@/core/services';
import { cacheRecord, refetchUserRecords } from '@/core/userRecords';
import { toAppleAuthUiError } from '@/features/auth/apple/toAppleAuthUiError';
import type { ProviderErrorKind } from '@/features/auth/providers/providerUiError';
import { useAction } from '@/ui/form/useAction';
import { accountSecurityApi } from './accountSecurityApi';

/** Whether Apple sign-in is linked to the account, and what can be changed. */
export interface AppleIdentity {
  isLinked: boolean;
  /** False when Apple is the last sign-in method. */
  canUnlink: boolean;
  authorization: 'active' | 'revoked' | 'unknown';
}

export function appleIdentityOf({ passwordEnabled, identities }: AuthMethods): AppleIdentity {
  const apple = identities.find(({ provider }) => provider === 'apple');
  const state = apple?.authorizationState;
  return {
    isLinked: apple !== undefined,
    canUnlink: apple !== undefined && (apple.unlinkable ?? passwordEnabled),
    authorization: state === 'active' ? 'active' : state === 'consent_revoked' ? 'revoked' : 'unknown',
  };
}

/** After these rejections of an unlink, the displayed state is out of date. The refetched one explains them. */
const OUTDATED: readonly ProviderErrorKind[] = [
  'conflict',
  'identity-conflict',
  'identity-missing',
  'idempotency-conflict',
  'final-method',
];

const AFTER_LEAVING = {
  link: { failed: 'Apple 登录没有关联', unclear: 'Apple 登录关联结果不确定，请重新打开核对' },
  unlink: { failed: 'Apple 登录没有解除', unclear: 'Apple 登录解除结果不确定，请重新打开核对' },
};

/** The Apple sign-in of the account, with the actions that link and unlink it. */
export function useAppleIdentity() {
  const userId = useCurrentUserId() ?? '';
  const query = useUserQuery('listMyAuthIdentities', { staleTime: 0 });
  const [lastAction, setLastAction] = useState<'link' | 'unlink'>('link');
  const action = useAction();

  /** The security section and the account deletion list the sign-in methods with another request. */
  const refetchMethods = () => refetchUserRecords(userId, 'listMyAuthMethods');

  const link = () =>
    action.run(async () => {
      setLastAction('link');
      cacheRecord(userId, 'listMyAuthIdentities', await accountSecurityApi.linkAppleIdentity());
      refetchMethods();
    }, AFTER_LEAVING.link);
  const unlink = () =>
    action.run(async () => {
      setLastAction('unlink');
      try {
        await accountSecurityApi.unlinkAppleIdentity();
      } catch (cause) {
        if (!OUTDATED.includes(toAppleAuthUiError(cause).kind)) throw cause;
        await query.refetch({ throwOnError: true });
        return;
      }
      const others = query.data?.identities.filter(({ provider }) => provider !== 'apple') ?? [];
      const passwordEnabled = query.data?.passwordEnabled ?? false;
      cacheRecord(userId, 'listMyAuthIdentities', { passwordEnabled, identities: others });
      refetchMethods();
    }, AFTER_LEAVING.unlink);

  const hasFailedToLoad = !query.data && (query.isError || query.isPaused);
  const error = action.error ?? (hasFailedToLoad ? query.error : null);
  const failure = error ? toAppleAuthUiError(error) : null;
  return {
    identity: query.data && appleIdentityOf(query.data),
    isLoading: !query.data && !hasFailedToLoad,
    failure: failure && failure.kind !== 'cancelled' ? failure.message : null,
    running: action.pending ? lastAction : null,
    link,
    unlink,
    retry: hasFailedToLoad ? query.refetch : null,
  };
}
