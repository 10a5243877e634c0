import { useState } from 'react';
import { mayHaveSucceeded } from '@/core/operations';
import { createIdempotencyKeys, type RequestKeys } from '@/core/operations/createIdempotencyKeys';
import { type FormError, useSingleAction } from '@/ui/form';
import { authError } from './authError';

export const UNCLEAR_TITLE = '结果不确定';

/** A request may have been done although its answer was lost. `unclear` says what to do then. */
export const formFailure = (failure: unknown, title: string, unclear?: string): FormError =>
  unclear && mayHaveSucceeded(failure)
    ? { title: UNCLEAR_TITLE, hint: unclear, requestId: null }
    : authError(failure, title);

/**
 * What a form asks of the server: once at a time, and with its failure under `title` in the form's error. What changes
 * something there is asked with `withKey`, and has its words for an `unclear` end.
 */
export function useFormAction(title: string, setError: (error: FormError | null) => void, unclear?: string) {
  const { pending, run } = useSingleAction();
  const [withKey] = useState(createIdempotencyKeys);
  const start = (action: (withKey: RequestKeys) => Promise<void>) =>
    run(async () => {
      setError(null);
      await action(withKey).catch((failure) => setError(formFailure(failure, title, unclear)));
    });
  return { pending, start };
}
