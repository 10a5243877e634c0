import type { CreditBalance } from '@/core/contract/records/wallet';

export interface CreditBucket {
  key: 'free' | 'subscription' | 'reward';
  label: string;
  value: number;
  /** What comes in with every cycle; null where nothing does, or the server has not said. */
  allowance: number | null;
}

/** Where the credits of a balance come from, in the order in which they are used up. */
export const bucketsFromBalance = (balance: CreditBalance): CreditBucket[] => [
  { key: 'free', label: '免费额度', value: balance.freeBalance, allowance: balance.freeCycleAllowance },
  {
    key: 'subscription',
    label: '订阅额度',
    value: balance.subscriptionBalance,
    allowance: balance.subscriptionCycleAllowance,
  },
  { key: 'reward', label: '奖励额度', value: balance.rewardBalance, allowance: null },
];

/** The share of the allowance that is left, from 0 to 1; null without an allowance. */
export const bucketFill = ({ value, allowance }: Pick<CreditBucket, 'value' | 'allowance'>): number | null =>
  allowance === null || allowance <= 0 ? null : Math.min(1, Math.max(0, value / allowance));
