import { useEffect, useState } from 'react';
import { refetchOneAtATime } from '@/core/refetchOneAtATime';
import { services } from '@/core/services';
import { type ChangeStream, createChangeStream } from '@/core/streams/createChangeStream';
import { useIsForeground, useIsOnline } from '@/ui/hooks';

interface ChangeStreamOptions {
  operationId: Parameters<typeof createChangeStream>[0];
  /** Includes the query. Null while there is nothing to follow. */
  path: string | null;
  /** Only the function of the first render is used. */
  refetch: () => Promise<unknown>;
}

/**
 * Follows the changes of a record on the server. Calls `refetch` after every change, and when changes may have been
 * missed. Connected only while the app is in the foreground and online.
 */
export function useChangeStream({ operationId, path, refetch }: ChangeStreamOptions): ChangeStream {
  const [stream] = useState(() => createChangeStream(operationId, refetchOneAtATime(refetch)));
  const isForeground = useIsForeground();
  const isOnline = useIsOnline();
  const activePath = isForeground && isOnline ? path : null;
  useEffect(() => {
    if (activePath !== null) return stream.listen(services().sse, activePath);
  }, [stream, activePath]);
  return stream;
}
