import { type FormError, useSingleAction } from '@/ui/form';
import { authError } from './authError';

/** What a form asks of the server: once at a time, and with its failure under `title` in the form's error. */
export function useFormAction(title: string, setError: (error: FormError | null) => void) {
  const { pending, run } = useSingleAction();
  const start = (action: () => Promise<void>) =>
    run(async () => {
      setError(null);
      await action().catch((failure) => setError(authError(failure, title)));
    });
  return { pending, start };
}
