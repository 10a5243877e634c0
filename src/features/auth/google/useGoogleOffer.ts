import { useEffect, useState } from 'react';
import { useGoogleAuthAnswer } from './useGoogleAuthAvailability';

/** The form is shown after this time at the latest. */
const PATIENCE_MS = 1000;

/**
 * Where the form shows Google's button: null means nowhere, and undefined that the form has to wait for the server's
 * response. On a slow connection the form is shown without the button. If the button is added later, it comes last, so
 * that nothing moves under the user's finger.
 */
export function useGoogleOffer(): 'first' | 'last' | null | undefined {
  const { isAvailable, isAsked } = useGoogleAuthAnswer();
  const [isFirst, setIsFirst] = useState(isAsked ? undefined : isAvailable);
  if (isFirst === undefined && !isAsked) setIsFirst(isAvailable);
  useEffect(() => {
    const end = setTimeout(() => setIsFirst((known) => known ?? false), PATIENCE_MS);
    return () => clearTimeout(end);
  }, []);
  if (isFirst === undefined) return undefined;
  if (isFirst) return 'first';
  return isAvailable ? 'last' : null;
}
