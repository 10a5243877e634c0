import type { CreditTransaction } from '@/core/contract/records/wallet';

/** The entries in their order, each once: one that came in between two reads moves another to the next page too. */
export function mergeCreditTransactionPages(
  pages: readonly { items: CreditTransaction[] }[],
): CreditTransaction[] {
  const byId = new Map<string, CreditTransaction>();
  for (const entry of pages.flatMap(({ items }) => items)) if (!byId.has(entry.id)) byId.set(entry.id, entry);
  return [...byId.values()];
}

/** "3/7" for the seventh of March on this device. */
export function ledgerDate(createdAt: string): string {
  const time = new Date(createdAt);
  return Number.isNaN(time.getTime()) ? '—' : `${time.getMonth() + 1}/${time.getDate()}`;
}
