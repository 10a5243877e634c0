import { useEffect, useRef, useState } from 'react';

/**
 * Loads what the user searches for. While a search is loading, the same one does nothing, and another one replaces it:
 * then the earlier response is ignored, as are all after the screen has closed.
 */
export function useLatestRequest() {
  const latest = useRef<{ wanted: string } | null>(null);
  const [loading, setLoading] = useState<string | null>(null);

  useEffect(
    () => () => {
      latest.current = null;
    },
    [],
  );

  function cancel() {
    latest.current = null;
    setLoading(null);
  }

  async function request<Data>(
    wanted: string,
    load: (isLatest: () => boolean) => Promise<Data>,
    onData: (data: Data) => void,
    onError: (error: unknown) => void,
  ) {
    if (latest.current?.wanted === wanted) return;
    const current = { wanted };
    latest.current = current;
    setLoading(wanted);
    const isLatest = () => latest.current === current;
    const showResult = await load(isLatest).then(
      (data) => () => onData(data),
      (error) => () => onError(error),
    );
    if (!isLatest()) return;
    cancel();
    showResult();
  }

  return {
    /** What is being searched for, or null. */
    loading,
    request,
    /** Ignores the response to the current search. */
    cancel,
  };
}
