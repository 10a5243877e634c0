import { StyleSheet } from 'react-native';
import { Surface, Text } from '@/ui/primitives';
import { spacing, useTheme } from '@/ui/theme';

/** The assistant's own no. */
export function RefusalCard({ text }: { text: string }) {
  const { colors } = useTheme();
  return (
    <Surface radius="card" style={[styles.card, { borderColor: colors['accent.warn'] }]}>
      <Text accessibilityLiveRegion="polite">{text}</Text>
    </Surface>
  );
}

const styles = StyleSheet.create({
  card: {
    borderWidth: 1,
    padding: spacing[3],
    marginHorizontal: spacing.pageMargin,
    marginVertical: spacing[2],
  },
});
