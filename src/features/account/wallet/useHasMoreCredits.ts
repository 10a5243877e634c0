import { useState } from 'react';
import { useCreditBalance } from './useCreditBalance';

/** Whether credits have been added since the time at which the user had too few. Pass null while there are enough. */
export function useHasMoreCredits(since: number | null): boolean {
  const { data, dataUpdatedAt } = useCreditBalance(since !== null);
  const [lowest, setLowest] = useState({ since, balance: Number.POSITIVE_INFINITY });
  // A balance that was fetched before that time may be higher than what was left then, so ignore it.
  const balance = since !== null && dataUpdatedAt >= since ? data?.balance : undefined;
  const before = lowest.since === since ? lowest.balance : Number.POSITIVE_INFINITY;
  if (balance !== undefined && balance < before) setLowest({ since, balance });
  return balance !== undefined && balance > before;
}
