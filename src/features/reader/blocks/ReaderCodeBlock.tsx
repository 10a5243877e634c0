import { StyleSheet } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { useFontScale } from '@/ui/hooks';
import { Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import { readerType } from '../text/readerType';
import { SidewaysScroll, type SidewaysScrollProps } from './SidewaysScroll';

interface ReaderCodeBlockProps {
  text: string;
  ink?: string;
  type?: { fontSize: number; lineHeight: number };
  maxHeight?: number;
  onOverflow?: SidewaysScrollProps['onOverflow'];
}

const SMALL = { fontSize: 14, lineHeight: 20 };

/** Lines of code are not wrapped. A block that is too large scrolls in both directions. */
export function ReaderCodeBlock({ text, ink, type = SMALL, maxHeight, onOverflow }: ReaderCodeBlockProps) {
  const { colors, dynamicType, radius, spacing } = useTheme();
  const scale = Math.min(useFontScale(), dynamicType.uiMaxScale);
  return (
    <ScrollView
      accessibilityLabel={`代码块 ${text}`}
      nestedScrollEnabled
      style={[
        styles.box,
        { maxHeight, borderRadius: radius.card, borderColor: ink ?? colors['border.hairline'] },
      ]}
    >
      <SidewaysScroll onOverflow={onOverflow} contentContainerStyle={{ padding: spacing[3] }}>
        <Text selectable color={ink} allowFontScaling={false} style={readerType(type, scale)}>
          {text}
        </Text>
      </SidewaysScroll>
    </ScrollView>
  );
}

const styles = StyleSheet.create({ box: { flexGrow: 0, borderWidth: 1, opacity: 0.9 } });
