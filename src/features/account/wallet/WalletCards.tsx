import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { CreditBalance } from '@/core/contract/records/wallet';
import { useUserQuery } from '@/core/serverQueries';
import { useFlag } from '@/core/services';
import { openReferral } from '@/shell/openWallet';
import { TextLink } from '@/ui/form';
import { Text } from '@/ui/primitives';
import { QueryStatus } from '@/ui/state';
import type { ServerQuery } from '@/ui/state/serverQuery';
import { spacing, useTheme } from '@/ui/theme';
import { bucketsFromBalance } from './buckets';
import { RedeemCard } from './RedeemCard';
import { WalletBucketBar } from './WalletBucketBar';
import { WalletCard } from './WalletCard';

/** The cards above the ledger. */
export function WalletCards({ balance }: { balance: ServerQuery<CreditBalance> }) {
  const hasReferral = useFlag('wallet_referral_ui');
  const hasTokens = useFlag('reward_token_redemption');
  return (
    <View
      style={{
        gap: spacing[3],
        paddingHorizontal: spacing.pageMargin,
        paddingTop: spacing[3],
        paddingBottom: spacing[1],
      }}
    >
      <BalanceCard balance={balance} />
      {hasReferral ? <ReferralCard /> : null}
      {hasTokens ? <RedeemCard /> : null}
      <Text role="headline" accessibilityRole="header" style={{ paddingTop: spacing[3] }}>
        流水
      </Text>
    </View>
  );
}

const BalanceCard = ({ balance }: { balance: ServerQuery<CreditBalance> }) => (
  <WalletCard>
    {balance.data ? (
      <Balance balance={balance.data} />
    ) : (
      <QueryStatus
        query={balance}
        label="加载余额"
        loading={<BalancePlaceholder />}
        failed={{ title: '余额暂不可用' }}
      />
    )}
  </WalletCard>
);

const Balance = ({ balance }: { balance: CreditBalance }) => (
  <>
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: spacing[2] }}>
      <Text role="display" tabular>
        {balance.balance}
      </Text>
      <Text role="caption" tone="secondary">
        积分
      </Text>
    </View>
    {bucketsFromBalance(balance).map((bucket) => (
      <WalletBucketBar key={bucket.key} bucket={bucket} />
    ))}
  </>
);

/** Most users have no subscription. */
const TYPICAL_BALANCE: CreditBalance = {
  balance: 0,
  freeBalance: 0,
  freeCycleAllowance: 1,
  subscriptionBalance: 0,
  subscriptionCycleAllowance: null,
  rewardBalance: 0,
};

/** As high as the balance that replaces it, so that nothing below it moves. */
function BalancePlaceholder() {
  const { colors } = useTheme();
  return (
    <View>
      <View aria-hidden style={{ gap: spacing[3], opacity: 0 }}>
        <Balance balance={TYPICAL_BALANCE} />
      </View>
      <ActivityIndicator aria-hidden color={colors['text.secondary']} style={StyleSheet.absoluteFill} />
    </View>
  );
}

export const REFERRAL_NOTE = '邀请好友注册，双方各得奖励积分';

function ReferralCard() {
  const { data } = useUserQuery('getReferralSummary');
  return (
    <WalletCard>
      <View style={{ gap: spacing[1] }}>
        <Text role="headline" tabular>
          {data?.referralCode ? `推荐码 ${data.referralCode}` : '推荐码'}
        </Text>
        <Text role="caption" tone="secondary">
          {REFERRAL_NOTE}
        </Text>
      </View>
      <View style={{ alignItems: 'flex-start' }}>
        <TextLink label="查看推荐详情" onPress={openReferral} />
      </View>
    </WalletCard>
  );
}
