import { useEffect, useState } from 'react';
import { useGoogleAuthAnswer } from './useGoogleAuthAvailability';

/** So long a form waits for the server's word on Google. */
const PATIENCE_MS = 1000;

/**
 * Where a form has Google's button; null without one, undefined while it waits to know. Who has no other way
 * in may be on a bad line: a button that comes late stands at the end, where it pushes nothing away from
 * under the finger.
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
