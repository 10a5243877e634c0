import { StyleSheet } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

interface ReaderCodeBlockProps {
  text: string;
  ink?: string;
  fontSize?: number;
  lineHeight?: number;
  maxHeight?: number;
}

/** Code keeps its lines, and scrolls both ways where it is larger than its room. */
export function ReaderCodeBlock({
  text,
  ink,
  fontSize = 14,
  lineHeight = 20,
  maxHeight,
}: ReaderCodeBlockProps) {
  const { colors, radius, spacing } = useTheme();
  return (
    <ScrollView
      accessibilityLabel={`代码块 ${text}`}
      nestedScrollEnabled
      style={[
        styles.box,
        { maxHeight, borderRadius: radius.card, borderColor: ink ?? colors['border.hairline'] },
      ]}
    >
      <ScrollView horizontal contentContainerStyle={{ padding: spacing[3] }}>
        <Text selectable color={ink} style={{ fontSize, lineHeight }}>
          {text}
        </Text>
      </ScrollView>
    </ScrollView>
  );
}

const styles = StyleSheet.create({ box: { flexGrow: 0, borderWidth: 1, opacity: 0.9 } });
