import { View } from 'react-native';
import { Skeleton } from '@/ui/primitives';
import { radius, spacing } from '@/ui/theme';

/** Placeholders while cards are loading. */
export const SkeletonCards = ({ height }: { height: number }) => (
  <View style={{ gap: spacing[3], paddingHorizontal: spacing.pageMargin }}>
    {[1, 2, 3, 4].map((card) => (
      <Skeleton key={card} width="100%" height={height} radius={radius.card} />
    ))}
  </View>
);
