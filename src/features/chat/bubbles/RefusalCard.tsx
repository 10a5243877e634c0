import { StyleSheet, View } from 'react-native';
import { Text } from '@/ui/primitives';
import { radius, spacing, useTheme } from '@/ui/theme';

/** Shown when the assistant declines to answer. */
export function RefusalCard({ text }: { text: string }) {
  const { colors } = useTheme();
  return (
    <View style={[styles.card, { borderColor: colors['accent.warn'] }]}>
      <Text accessibilityLiveRegion="polite">{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    borderWidth: 1,
    borderRadius: radius.card,
    padding: spacing[3],
    marginHorizontal: spacing.pageMargin,
    marginVertical: spacing[2],
  },
});
