import type { CreditBalance } from '@/core/contract/records/wallet';

export interface CreditBucket {
  key: 'free' | 'subscription' | 'reward';
  label: string;
  value: number;
  /** The credits added in every cycle; null when there are none, or when the server has not sent the number. */
  allowance: number | null;
}

/** The parts of a balance, in the order in which they are spent. */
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

/** The remaining share of the allowance, from 0 to 1; null without an allowance. */
export const bucketFill = ({ value, allowance }: Pick<CreditBucket, 'value' | 'allowance'>): number | null =>
  allowance === null || allowance <= 0 ? null : Math.min(1, Math.max(0, value / allowance));
