/*
 * Keeps a user's credits as one balance per bucket, next to a ledger of signed transactions. grant
 * and charge change the object in place and put one entry at the front of its ledger, at a time
 * that the caller passes in. createCredits builds the starting object, and withHistory returns a
 * copy with a longer sample ledger.
 */
import { randomUUID } from 'node:crypto';
import type { CreditTransaction } from '@/core/contract/records/wallet';

/** Credits are spent in this order. */
const BUCKETS = ['free', 'subscription', 'reward'] as const;
type Bucket = (typeof BUCKETS)[number];

/** The balance of each bucket, and all transactions. */
export interface Credits extends Record<Bucket, number> {
  /** Newest first. */
  ledger: CreditTransaction[];
}

type Reason = Pick<CreditTransaction, 'type'> &
  Partial<Pick<CreditTransaction, 'description' | 'subscriptionSource'>>;

/**
 * The nulls come before the spread so that a reason can replace them. The ID, amount and time come
 * after it.
 */
const entry = (amount: number, reason: Reason, now: number): CreditTransaction => ({
  description: null,
  subscriptionSource: null,
  ...reason,
  id: randomUUID(),
  amount,
  createdAt: new Date(now).toISOString(),
});

export const balanceOf = (credits: Credits): number =>
  BUCKETS.reduce((sum, bucket) => sum + credits[bucket], 0);

export function grant(credits: Credits, bucket: Bucket, amount: number, reason: Reason, now: number): void {
  credits[bucket] += amount;
  credits.ledger.unshift(entry(amount, reason, now));
}

/**
 * Empties the buckets in order until the cost is met. With 5 free and 10 subscription credits, a
 * cost of 12 takes 5 and then 7, but adds one entry of -12.
 */
export function charge(credits: Credits, cost: number, reason: Reason, now: number): void {
  let rest = cost;
  for (const bucket of BUCKETS) {
    const part = Math.min(credits[bucket], rest);
    credits[bucket] -= part;
    rest -= part;
  }
  credits.ledger.unshift(entry(-cost, reason, now));
}

export function createCredits(have: Partial<Record<Bucket, number>>, now: number): Credits {
  const credits: Credits = { free: 0, subscription: 0, reward: 0, ...have, ledger: [] };
  const balance = balanceOf(credits);
  // A balance of 0 gets no opening entry.
  if (balance > 0) credits.ledger.push(entry(balance, { type: 'opening', description: '账户开通' }, now));
  return credits;
}

const EVERYDAY: [amount: number, reason: Reason][] = [
  [-3, { type: 'transcription', description: '语音转写' }],
  [-12, { type: 'chat', description: '与 AI 助理的对话' }],
  [-240, { type: 'research', description: '深度研究：一条河从源头到入海口，沿途都养活了谁' }],
  [300, { type: 'free_monthly_grant', description: '每月免费额度' }],
  [-8, { type: 'chat', description: '与 AI 助理的对话' }],
  [100, { type: 'subscription_grant', description: '会员额度', subscriptionSource: '应用商店' }],
  [0, { type: 'manual_adjustment' }],
  [-15, { type: 'note_question', description: '向笔记提问' }],
];
const HOUR_MS = 3_600_000;

/** Adds a ledger with this many entries, which add up to the current balance. */
export function withHistory(credits: Credits, entries: number, now: number): Credits {
  const at = (index: number) => now - index * 19 * HOUR_MS;
  // One place is left for the opening entry, which is the oldest.
  const ledger = Array.from({ length: entries - 1 }, (_, index) => {
    const [amount, reason] = EVERYDAY[index % EVERYDAY.length] as (typeof EVERYDAY)[number];
    return entry(amount, reason, at(index + 1));
  });
  // The opening amount makes up the difference. Eight sample entries add up to 122, so a balance
  // of 500 gives 378.
  const rest = balanceOf(credits) - ledger.reduce((sum, { amount }) => sum + amount, 0);
  ledger.push(entry(rest, { type: 'opening', description: '账户开通' }, at(entries)));
  return { ...credits, ledger };
}
