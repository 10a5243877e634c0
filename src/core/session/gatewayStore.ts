import { createStore, useStore } from 'zustand';

/** The account waits for its deletion: the server takes no writes but a few. */
export interface DeletionPending {
  requestId: string;
  scheduledPurgeAt: string | null;
  status: 'pending' | 'processing';
}

/** The server no longer speaks to this version of the app. */
export interface UpgradeRequired {
  minimumVersion: string | null;
  currentVersion: string | null;
}

export interface GatewayState {
  deletionPending: DeletionPending | null;
  upgradeRequired: UpgradeRequired | null;
  enterGraceMode(deletion: DeletionPending): void;
  exitGraceMode(): void;
  /** Nothing but a restart of the app lifts it again. */
  setUpgradeRequired(upgrade: UpgradeRequired): void;
  reset(): void;
}

/** What the server has imposed on the whole app. */
export const gatewayStore = createStore<GatewayState>()((set) => ({
  deletionPending: null,
  upgradeRequired: null,
  enterGraceMode: (deletionPending) => set({ deletionPending }),
  exitGraceMode: () => set({ deletionPending: null }),
  setUpgradeRequired: (upgradeRequired) => set({ upgradeRequired }),
  reset: () => set({ deletionPending: null, upgradeRequired: null }),
}));

export const useGatewayState = <T>(selector: (state: GatewayState) => T): T =>
  useStore(gatewayStore, selector);
export const useDeletionPending = () => useGatewayState((state) => state.deletionPending);
export const useUpgradeRequired = () => useGatewayState((state) => state.upgradeRequired);

/** Reads the details of a refused write or the `accountDeletion` of the account record. */
export function deletionPendingFromDetails(
  details: Record<string, unknown> | null | undefined,
): DeletionPending | null {
  const { requestId, scheduledPurgeAt, status } = details ?? {};
  if (typeof requestId !== 'string' || !requestId) return null;
  return {
    requestId,
    scheduledPurgeAt: typeof scheduledPurgeAt === 'string' ? scheduledPurgeAt : null,
    status: status === 'processing' ? 'processing' : 'pending',
  };
}
