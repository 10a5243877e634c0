// The user's credits: the balance, where they come from, and how they were spent. All amounts are whole credits.

import { cursor, id, listOf, number, or, orNull, type Parsed, record, text, typed } from '../parsers';
import type { DomainOperations } from './operationRecords';

const creditBalance = record({
  balance: number,
  freeBalance: or(number, 0),
  /** How many credits are added in each cycle. */
  freeCycleAllowance: orNull(number),
  subscriptionBalance: or(number, 0),
  subscriptionCycleAllowance: orNull(number),
  rewardBalance: or(number, 0),
});
export type CreditBalance = Parsed<typeof creditBalance>;

const creditTransaction = record({
  id,
  /** The kind of transaction, as a code of the server. Shown when there is no description. */
  type: or(text, ''),
  description: orNull(text),
  /** Negative when credits were spent. */
  amount: number,
  createdAt: or(text, ''),
  subscriptionSource: orNull(text),
});
export type CreditTransaction = Parsed<typeof creditTransaction>;

/** How many users have signed up with the user's referral code, and what the user has earned with it. */
const referralSummary = record({
  referralCode: or(text, ''),
  registeredCount: or(number, 0),
  verifiedCount: or(number, 0),
  paidCount: or(number, 0),
  earnedCredits: or(number, 0),
});
export type ReferralSummary = Parsed<typeof referralSummary>;

export const walletOperations = {
  getCreditBalance: { response: creditBalance },
  listCreditTransactions: {
    query: typed<{ cursor?: string; limit?: number }>(),
    response: record({ items: listOf(creditTransaction), nextCursor: cursor }),
  },
  getReferralSummary: { response: referralSummary },
  redeemCreditRewardToken: { body: typed<{ token: string }>(), response: record({ credits: number }) },
} satisfies DomainOperations;
