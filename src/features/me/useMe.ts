import { useMutation, useMutationState } from '@tanstack/react-query';
import { useStore } from 'zustand';
import { callServer } from '@/core/callServer';
import type { MeRecord, PreferencesUpdate } from '@/core/contract/records/account';
import { createIdempotencyKeys } from '@/core/operations/createIdempotencyKeys';
import { useUserQuery } from '@/core/serverQueries';
import { services } from '@/core/services';
import { describeValidationError, describeWriteError } from '@/ui/state/describeError';
import { useRefetchWhenVisible } from '@/ui/state/useRefetchWhenVisible';
import { showToast } from '@/ui/toastStore';
import { savePreferences } from './updatePreferences';
import { useChangedElsewhere } from './useChangedElsewhere';

/**
 * The signed-in user's account. An unverified email may have been verified in another app, so it is checked again
 * whenever this one becomes active.
 */
export function useMe() {
  const me = useUserQuery('getMe', {
    ...useChangedElsewhere(),
    refetchOnWindowFocus: ({ state }) =>
      (state.data as MeRecord | undefined)?.emailVerified === false ? 'always' : false,
  });
  useRefetchWhenVisible(me);
  return me;
}

/** The account may lack the email: then the session's is returned. */
export function useMyEmail(): string | undefined {
  const signedInAs = useStore(services().session.store, ({ email }) => email);
  return useMe().data?.email || signedInAs || undefined;
}

const UPDATES = ['updateMyPreferences'];
const FIELD_NAMES = new Map([
  ['displayName', '显示名称'],
  ['personalInstructions', '个性化指令'],
]);

export const useUpdatePreferences = () =>
  useMutation({
    mutationKey: UPDATES,
    mutationFn: savePreferences,
    // One at a time, so that the last choice wins.
    scope: { id: 'updateMyPreferences' },
    onError: (error) =>
      showToast(describeValidationError(error, FIELD_NAMES) ?? describeWriteError(error, '保存失败，请重试')),
  });

/** The account with all pending changes, so that a choice shows at once. A failed change disappears again. */
export function useChosen(me: MeRecord): MeRecord {
  const updates = useMutationState({
    filters: { mutationKey: UPDATES, status: 'pending' },
    select: ({ state }) => state.variables as PreferencesUpdate,
  });
  return Object.assign({}, me, ...updates);
}

/** A retry after a lost response does not send a second email. */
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
