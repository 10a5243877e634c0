import { StyleSheet, View } from 'react-native';
import type { CreditTransaction } from '@/core/contract/records/wallet';
import { useTimeFormat } from '@/ui/hooks';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/primitives';
import { TypeBadge } from '@/ui/TypeBadge';
import { spacing } from '@/ui/theme';
import { ledgerDate } from './ledger';

export function TransactionRow({ entry }: { entry: CreditTransaction }) {
  const { amount, createdAt, description, subscriptionSource, type } = entry;
  const format = useTimeFormat();
  const isGain = amount > 0;
  return (
    <ListRow accessible style={styles.row}>
      <View style={styles.texts}>
        <Text role="callout" numberOfLines={1}>
          {description ?? type}
        </Text>
        <Text role="micro" tone="tertiary" tabular>
          {format(ledgerDate, createdAt)}
        </Text>
      </View>
      {subscriptionSource ? <TypeBadge label={subscriptionSource} /> : null}
      <Text role="callout" tone={isGain ? 'playing' : 'primary'} tabular>
        {isGain ? `+${amount}` : amount}
      </Text>
    </ListRow>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-start', gap: spacing[3] },
  texts: { flex: 1, minWidth: 0, gap: spacing[1] },
});
