import type { Services } from '@/core/services';
import { startSendingAgain } from '@/core/unsent';
import { zenPreferencesStore } from '@/features/zen/zenPreferencesStore';

/** Sends what waits for the server's answer, also while its screen is closed. Every kind has its place here. */
export const sendUnsent = ({ session }: Pick<Services, 'session'>): (() => void) =>
  startSendingAgain(session, [zenPreferencesStore.unsent]);
