import type { PublicBuildConfig } from '@/core/config/types';
import { ApiError, ContractOnlyOperationError } from '@/core/contract/callErrors';
import { gatewayStore } from '@/core/session/gatewayStore';
import {
  GRACE_MODE_EXEMPT_OPERATIONS,
  isContractOnly,
  isWriteOperation,
  type ResolvedOperation,
  UPGRADE_RECOVERY_OPERATIONS,
} from './lookup';

/** Texts of the errors that `checkRequest` throws in the server's place. */
export interface RejectionTexts {
  upgrade: string;
  deletion: string;
  /** Whether a rejected write has the ID of the deletion request as its `requestId`. */
  hasDeletionId: boolean;
}

/** Throws when a request must not be sent. Where the server would reject it too, the error looks like the server's. */
export function checkRequest(
  operation: ResolvedOperation,
  profile: PublicBuildConfig['profile'],
  texts: RejectionTexts,
  report: (kind: string, status: number) => void,
): void {
  const { operationId } = operation;
  if (isContractOnly(operation) && profile !== 'fixture') throw new ContractOnlyOperationError(operationId);

  const { upgradeRequired, deletionPending } = gatewayStore.getState();
  if (upgradeRequired && !UPGRADE_RECOVERY_OPERATIONS.has(operationId)) {
    report('upgrade-fuse-blocked', 426);
    throw new ApiError({
      status: 426,
      code: 'CLIENT_UPGRADE_REQUIRED',
      message: texts.upgrade,
      details: { ...upgradeRequired },
      operationId,
      local: true,
    });
  }

  // A sign-in or a registration does not change the account that will be deleted.
  const isUserWrite = operation.auth !== 'none' && isWriteOperation(operation);
  if (deletionPending && isUserWrite && !GRACE_MODE_EXEMPT_OPERATIONS.has(operationId)) {
    const { requestId, scheduledPurgeAt } = deletionPending;
    report('grace-mode-blocked', 403);
    throw new ApiError({
      status: 403,
      code: 'ACCOUNT_DELETION_PENDING',
      message: texts.deletion,
      requestId: texts.hasDeletionId ? requestId : null,
      details: { requestId, scheduledPurgeAt },
      operationId,
      local: true,
    });
  }
}
