import { View } from 'react-native';
import { Surface, Text } from '@/ui/primitives';
import { components, spacing, useTheme } from '@/ui/theme';
import { bucketFill, type CreditBucket } from './buckets';

/** Accent colours, because the background colours of the same hues are hardly visible on a dark card. */
const COLORS = { free: 'accent.warn', subscription: 'accent.playing', reward: 'accent.ai' } as const;

export function WalletBucketBar({ bucket }: { bucket: CreditBucket }) {
  const { colors } = useTheme();
  const { key, label, value, allowance } = bucket;
  const fill = bucketFill(bucket);
  return (
    <View accessible accessibilityLabel={`${label} ${value}${allowance ? ` / ${allowance}` : ''}`}>
      <View style={{ flexDirection: 'row', justifyContent: 'space-between', gap: spacing[2] }}>
        <Text role="caption" tone="secondary">
          {label}
        </Text>
        <Text role="caption" tabular>
          {allowance === null ? value : `${value} / ${allowance}`}
        </Text>
      </View>
      <Surface
        radius="chip"
        style={{
          height: components.walletBuckets.barHeight,
          marginTop: spacing[1],
          overflow: 'hidden',
          backgroundColor: colors['bg.canvas'],
        }}
      >
        <View
          style={{
            height: '100%',
            width: `${Math.round((fill ?? 0) * 100)}%`,
            backgroundColor: colors[COLORS[key]],
          }}
        />
      </Surface>
      {fill === null && key !== 'reward' ? (
        <Text role="micro" tone="tertiary">
          额度待同步
        </Text>
      ) : null}
    </View>
  );
}
