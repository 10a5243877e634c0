import { useState } from 'react';
import { mayHaveSucceeded } from '@/core/operations';
import { createIdempotencyKeys, type WithIdempotencyKey } from '@/core/operations/createIdempotencyKeys';
import { type FormError, useSingleAction } from '@/ui/form';
import { authError } from './authError';

export const UNCLEAR_TITLE = '结果不确定';

/** The request may have succeeded although it failed here: `unclear` says what the user can do then. */
export const formFailure = (failure: unknown, title: string, unclear?: string): FormError =>
  unclear && mayHaveSucceeded(failure)
    ? { title: UNCLEAR_TITLE, hint: unclear, requestId: null }
    : authError(failure, title);

/**
 * Runs a form's requests one at a time. A failure is shown in the form, with `title` above it. A request that changes
 * data on the server has to use the idempotency key from `withKey`. If its response is lost, the form shows `unclear`.
 */
export function useFormAction(title: string, setError: (error: FormError | null) => void, unclear?: string) {
  const { pending, run } = useSingleAction();
  const [withKey] = useState(createIdempotencyKeys);
  const start = (action: (withKey: WithIdempotencyKey) => Promise<void>) =>
    run(async () => {
      setError(null);
      await action(withKey).catch((failure) => setError(formFailure(failure, title, unclear)));
    });
  return { pending, start };
}
