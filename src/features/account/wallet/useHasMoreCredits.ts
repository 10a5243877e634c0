import { useState } from 'react';
import { useCreditBalance } from './useCreditBalance';

/** Whether credits have been added since `since`, when there were too few. Pass null while there are enough. */
export function useHasMoreCredits(since: number | null): boolean {
  const { data, dataUpdatedAt } = useCreditBalance(since !== null);
  const [lowest, setLowest] = useState({ since, balance: Number.POSITIVE_INFINITY });
  // Ignore a balance that was fetched earlier: it does not show how little was left.
  const balance = since !== null && dataUpdatedAt >= since ? data?.balance : undefined;
  const before = lowest.since === since ? lowest.balance : Number.POSITIVE_INFINITY;
  if (balance !== undefined && balance < before) setLowest({ since, balance });
  return balance !== undefined && balance > before;
}
