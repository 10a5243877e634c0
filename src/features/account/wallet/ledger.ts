import type { CreditTransaction } from '@/core/contract/records/wallet';

/**
 * Returns the entries in order, without duplicates: a new entry on the server moves an older one to the next page too.
 */
export function mergeCreditTransactionPages(
  pages: readonly { items: CreditTransaction[] }[],
): CreditTransaction[] {
  const byId = new Map<string, CreditTransaction>();
  for (const entry of pages.flatMap(({ items }) => items)) if (!byId.has(entry.id)) byId.set(entry.id, entry);
  return [...byId.values()];
}

/** Returns "3/7" for 7 March in the device's time zone. */
export function ledgerDate(createdAt: string): string {
  const time = new Date(createdAt);
  return Number.isNaN(time.getTime()) ? '—' : `${time.getMonth() + 1}/${time.getDate()}`;
}
