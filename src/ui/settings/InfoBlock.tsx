import { View } from 'react-native';
import { Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

/** Explains what stands around it; no two lines are alike. */
export function InfoBlock({ title, lines }: { title?: string; lines: readonly string[] }) {
  const { spacing } = useTheme();
  return (
    <View style={{ paddingHorizontal: spacing.pageMargin, gap: spacing[1] }}>
      {title ? <Text role="headline">{title}</Text> : null}
      {lines.map((line) => (
        <Text key={line} role="caption" tone="secondary">
          {line}
        </Text>
      ))}
    </View>
  );
}
