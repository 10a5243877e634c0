import { StyleSheet } from 'react-native';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { minHitTarget, spacing } from '@/ui/theme';

interface FallbackBarProps {
  requested: string;
  actual: string;
  onDismiss: () => void;
}

/** Says that another model than the chosen one has replied. */
export function FallbackBar({ requested, actual, onDismiss }: FallbackBarProps) {
  return (
    <Surface hairline="bottom" accessibilityLiveRegion="polite" style={styles.bar}>
      <Text inLiveRegion role="caption" tone="secondary" style={styles.texts}>
        {`已改用 ${actual}（原选 ${requested}）`}
      </Text>
      <Pressable44 accessibilityLabel="知道了" onPress={onDismiss} style={styles.dismiss}>
        <Text role="caption" tone="link">
          知道了
        </Text>
      </Pressable44>
    </Surface>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing[3],
    paddingHorizontal: spacing.pageMargin,
  },
  texts: { flex: 1, paddingVertical: spacing[2] },
  dismiss: {
    minWidth: minHitTarget,
    minHeight: minHitTarget,
    justifyContent: 'center',
    alignItems: 'flex-end',
  },
});
