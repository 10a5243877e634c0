import { useEffect, useState } from 'react';
import { useGoogleAuthStatus } from './useGoogleAuthAvailability';

/** The form is shown after this time at the latest. */
const TIME_LIMIT_MS = 1000;

/**
 * Where the form shows Google's button: null means nowhere, and undefined that the form has to wait for the server's
 * response. On a slow connection the form is shown without the button. If the button is added later, it comes last, so
 * that nothing moves under the user's finger.
 */
export function useGoogleButtonPosition(): 'first' | 'last' | null | undefined {
  const { isAvailable, isLoading } = useGoogleAuthStatus();
  const [isFirst, setIsFirst] = useState(isLoading ? undefined : isAvailable);
  if (isFirst === undefined && !isLoading) setIsFirst(isAvailable);
  useEffect(() => {
    const end = setTimeout(() => setIsFirst((known) => known ?? false), TIME_LIMIT_MS);
    return () => clearTimeout(end);
  }, []);
  if (isFirst === undefined) return undefined;
  if (isFirst) return 'first';
  return isAvailable ? 'last' : null;
}
