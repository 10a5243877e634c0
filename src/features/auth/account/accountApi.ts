import { callServer } from '@/core/callServer';
import { ContractOnlyOperationError } from '@/core/operations';
import { services } from '@/core/services';
import type { AccountDeletionRequest, PublicAccountDeletionStatus, PushPreferences } from './records';

/** Push preferences, the export of the user's data, and the deletion of the account. */
export const accountApi = {
  getPushPreferences: () => callServer<PushPreferences>('getPushPreferences'),
  updatePushPreferences: (body: Partial<Omit<PushPreferences, 'updatedAt'>>) =>
    callServer<PushPreferences>('updatePushPreferences', { body }),
  async unregisterPushDevice(installId: string): Promise<void> {
    await services().invoke('unregisterPushDevice', { params: { path: { installId } } });
  },

  exportMyAccountData: () => callServer<unknown>('exportMyAccountData'),

  getCurrentDeletionRequest: () =>
    callServer<AccountDeletionRequest | null>('getCurrentAccountDeletionRequest'),
  createDeletionRequest: ({ password }: { password: string }) =>
    callServer<AccountDeletionRequest>('createAccountDeletionRequest', {
      body: { password, acknowledgeSubscriptionNotice: true },
    }),
  cancelDeletionRequest: () => callServer<AccountDeletionRequest>('cancelAccountDeletionRequest'),
  getPublicDeletionStatus: (requestId: string) =>
    callServer<PublicAccountDeletionStatus>('getPublicAccountDeletionStatus', {
      params: { path: { requestId } },
    }),
};

/** The server does not run this operation yet: "unavailable" rather than a failure. */
export const isContractOnlyFailure = (error: unknown): boolean => error instanceof ContractOnlyOperationError;
