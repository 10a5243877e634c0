import { StyleSheet, useWindowDimensions } from 'react-native';
import { useFontScale } from '@/ui/hooks';
import { Pressable44, Text } from '@/ui/primitives';
import { copyText } from './copyText';
import { RowFrame, type RowProps, type ValueLayout } from './RowFrame';
import { shortenTechnicalId } from './shortenTechnicalId';

interface ValueRowProps extends RowProps {
  value: string;
  /** Gives the labels of neighbouring rows the same width. */
  fixedTitle?: boolean;
}

/** In a narrow window, or with large text, the value is shown below its label. */
export function valueLayout(width: number, fontScale: number, fixedTitle: boolean): ValueLayout {
  if (width < 360 || fontScale >= 1.3) return 'stacked';
  return fixedTitle ? 'fixed-title' : 'flexible';
}

export function ValueRow({ value, fixedTitle = false, ...row }: ValueRowProps) {
  const { width } = useWindowDimensions();
  const layout = valueLayout(width, useFontScale(), fixedTitle);
  return (
    <RowFrame
      {...row}
      valueLayout={layout}
      right={
        <Text role="caption" tone="secondary" tabular style={styles[layout]}>
          {value}
        </Text>
      }
    />
  );
}

interface CopyableIdRowProps extends RowProps {
  value: string;
}

/** Shows a shortened ID, and copies the full one. */
export function CopyableIdRow({ value, ...row }: CopyableIdRowProps) {
  const shown = shortenTechnicalId(value);
  return (
    <Pressable44
      accessibilityLabel={`${row.label}，${shown}`}
      accessibilityHint="点击复制完整标识"
      onPress={() => copyText(value, '已复制完整标识')}
    >
      <ValueRow {...row} value={shown} fixedTitle />
    </Pressable44>
  );
}

const styles = StyleSheet.create({
  stacked: { alignSelf: 'stretch', textAlign: 'left' },
  'fixed-title': { flex: 1, textAlign: 'right' },
  flexible: { flexShrink: 1, maxWidth: '45%', textAlign: 'right' },
});
