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

/** How a road words the refusals that it makes in the server's name. */
export interface RefusalWording {
  upgrade: string;
  deletion: string;
  /** Whether the refusal of a write carries the id of the deletion request as its own. */
  citesDeletion: boolean;
}

/** Ends a call that must not leave the device; what the server would answer anyway takes the shape of its answer. */
export function checkRequest(
  operation: ResolvedOperation,
  profile: PublicBuildConfig['profile'],
  wording: RefusalWording,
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
      message: wording.upgrade,
      details: { ...upgradeRequired },
      operationId,
      local: true,
    });
  }

  // Whoever signs in or registers writes nothing in the name of the account that goes.
  const isTheirWrite = operation.auth !== 'none' && isWriteOperation(operation);
  if (deletionPending && isTheirWrite && !GRACE_MODE_EXEMPT_OPERATIONS.has(operationId)) {
    const { requestId, scheduledPurgeAt } = deletionPending;
    report('grace-mode-blocked', 403);
    throw new ApiError({
      status: 403,
      code: 'ACCOUNT_DELETION_PENDING',
      message: wording.deletion,
      requestId: wording.citesDeletion ? requestId : null,
      details: { requestId, scheduledPurgeAt },
      operationId,
      local: true,
    });
  }
}
