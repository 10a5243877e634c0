import { useUserPages } from '@/core/serverQueries';
import { services, useFlag } from '@/core/services';
import { FeatureUnavailable } from '@/shell/FeatureUnavailable';
import { KeyboardAvoider } from '@/shell/KeyboardAvoider';
import { Page } from '@/shell/Page';
import { RequireSession } from '@/shell/session/RequireSession';
import { useRefetchOnFocus } from '@/shell/useRefetchOnFocus';
import { FixtureBanner } from '@/ui/FixtureBanner';
import { ServerList } from '@/ui/state/ServerList';
import { mergeCreditTransactionPages } from './ledger';
import { TransactionRow } from './TransactionRow';
import { useCreditBalance } from './useCreditBalance';
import { WalletCards } from './WalletCards';
import { WALLET_TITLE } from './walletTitle';

export function WalletHomeScreen() {
  // Credits are used only for AI features.
  const isOn = useFlag('ai_features');
  return (
    <Page title={WALLET_TITLE} testID="WALLET_HOME">
      {services().config.profile === 'fixture' ? <FixtureBanner label="fixture 构建" /> : null}
      {isOn ? (
        <RequireSession reason={`登录后查看${WALLET_TITLE}`}>
          <WalletBody />
        </RequireSession>
      ) : (
        <FeatureUnavailable hint="积分功能尚未开放" />
      )}
    </Page>
  );
}

function WalletBody() {
  const balance = useCreditBalance();
  const ledger = useUserPages('listCreditTransactions', {
    params: { limit: 20 },
    refetchOnWindowFocus: () => 'always',
  });
  useRefetchOnFocus(ledger);
  // The list shows the state of the whole page: pulling to refresh also refetches the balance, and the error notice
  // covers both.
  const page = {
    ...ledger,
    error: ledger.error ?? (ledger.data && balance.data ? balance.error : null),
    refetch: () => Promise.all([ledger.refetch(), balance.refetch()]),
  };
  return (
    <KeyboardAvoider>
      <ServerList
        query={page}
        items={mergeCreditTransactionPages(ledger.data?.pages ?? [])}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <TransactionRow entry={item} />}
        ListHeaderComponent={<WalletCards balance={balance} />}
        loading="加载流水"
        failed={{ title: '流水暂不可用' }}
        empty={{ title: '还没有流水', hint: '获得或使用积分后会记在这里' }}
      />
    </KeyboardAvoider>
  );
}
