import { useMutation, useMutationState } from '@tanstack/react-query';
import { useStore } from 'zustand';
import { callServer } from '@/core/callServer';
import type { MeRecord, PreferencesUpdate } from '@/core/contract/records/account';
import { createIdempotencyKeys } from '@/core/operations/createIdempotencyKeys';
import { useUserQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { describeWriteError } from '@/ui/state/describeError';
import { showToast } from '@/ui/toastStore';
import { CHANGED_ELSEWHERE } from './changedElsewhere';
import { savePreferences } from './updatePreferences';

/**
 * The account record of the user who is signed in. Whoever comes back from another app may have verified their address
 * there.
 */
export const useMe = () =>
  useUserQuery('getMe', {
    ...CHANGED_ELSEWHERE,
    refetchOnWindowFocus: ({ state }) =>
      (state.data as MeRecord | undefined)?.emailVerified === false ? 'always' : false,
  });

/** The session knows it too, for a record without one. */
export function useMyEmail(): string | undefined {
  const signedInAs = useStore(services().session.store, ({ email }) => email);
  return useMe().data?.email || signedInAs || undefined;
}

const UPDATES = ['updateMyPreferences'];

export const useUpdatePreferences = () =>
  useMutation({
    mutationKey: UPDATES,
    mutationFn: savePreferences,
    // One after the other: the last choice is the one that stays.
    scope: { id: 'updateMyPreferences' },
    onError: (error) => showToast(describeWriteError(error, '保存失败，请重试')),
  });

/** The record as it will be once the server has taken what is on its way: a choice shows at once, and goes back if not. */
export function useChosen(me: MeRecord): MeRecord {
  const updates = useMutationState({
    filters: { mutationKey: UPDATES, status: 'pending' },
    select: ({ state }) => state.variables as PreferencesUpdate,
  });
  return Object.assign({}, me, ...updates);
}

/** One letter for each address, although its answer may get lost. */
const withKey = createIdempotencyKeys();

export function useResendVerification() {
  const email = useMyEmail();
  const { mutate, isPending } = useMutation({
    mutationFn: (email: string) =>
      withKey(email, (key) => callServer('resendVerification', { body: { email }, key })),
    onSuccess: () => showToast('验证邮件已发送，请查收后回到 App 刷新'),
    onError: (error) =>
      showToast(describeWriteError(error, '稍后再试', '结果不确定，请先查收邮件；重试不会重复发送')),
  });
  return {
    resend: () => {
      if (email) mutate(email);
    },
    pending: isPending,
  };
}
