import { Text } from '@/ui/primitives';

interface CreditCostHintProps {
  spent: number | null;
  balance: number | null;
}

/** The cost of the last reply, once it is known. */
export function CreditCostHint({ spent, balance }: CreditCostHintProps) {
  if (spent === null) return null;
  return (
    <Text role="micro" tone="tertiary" tabular>
      {`本条约 ${spent} 积分${balance === null ? '' : ` · 余额 ${balance}`}`}
    </Text>
  );
}
