import { View } from 'react-native';
import { Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

const DOT = '· ';

/**
 * Explains the settings around it. All lines have to be different. A line that starts with a dot is indented when it
 * wraps.
 */
export function InfoBlock({ title, lines }: { title?: string; lines: readonly string[] }) {
  const { spacing } = useTheme();
  return (
    <View style={{ paddingHorizontal: spacing.pageMargin, gap: spacing[1] }}>
      {title ? <Text role="headline">{title}</Text> : null}
      {lines.map((line) =>
        line.startsWith(DOT) ? (
          <View key={line} style={{ flexDirection: 'row' }}>
            <Text role="caption" tone="secondary" aria-hidden>
              {DOT}
            </Text>
            <Text role="caption" tone="secondary" style={{ flex: 1 }}>
              {line.slice(DOT.length)}
            </Text>
          </View>
        ) : (
          <Text key={line} role="caption" tone="secondary">
            {line}
          </Text>
        ),
      )}
    </View>
  );
}
