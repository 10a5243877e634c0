import { Pressable44, Surface, Text } from '@/ui/primitives';
import { minHitTarget, spacing } from '@/ui/theme';

interface ListErrorProps {
  /** The name of the list that is missing. */
  label: string;
  onRetry: () => void;
}

/** One of the combined lists could not be loaded. The others stay visible. */
export const ListError = ({ label, onRetry }: ListErrorProps) => (
  <Surface level="surface" hairline="bottom">
    <Pressable44
      accessibilityLabel={`${label}加载失败，重试`}
      onPress={onRetry}
      style={{ minHeight: minHitTarget, justifyContent: 'center', paddingHorizontal: spacing.pageMargin }}
    >
      <Text role="caption" tone="secondary">
        {`${label}加载失败 · 点此重试`}
      </Text>
    </Pressable44>
  </Surface>
);
