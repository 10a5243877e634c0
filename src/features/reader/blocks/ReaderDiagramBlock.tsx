import { StyleSheet, View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import type { ReaderMermaidDiagram } from '../engine/block';
import { SidewaysScroll, type SidewaysScrollProps } from './SidewaysScroll';

interface ReaderDiagramBlockProps {
  diagram: ReaderMermaidDiagram;
  ink?: string;
  /** A higher diagram scrolls. */
  maxHeight?: number;
  onOverflow?: SidewaysScrollProps['onOverflow'];
}

const ARROWS: Record<ReaderMermaidDiagram['direction'], string> = { LR: '→', RL: '←', TB: '↓', BT: '↑' };

/** Shows a flowchart as a list of its arrows, each with the two boxes that it connects. */
export function ReaderDiagramBlock({ maxHeight, ...diagram }: ReaderDiagramBlockProps) {
  const { colors, radius } = useTheme();
  const borderColor = diagram.ink ?? colors['border.hairline'];
  return (
    <ScrollView
      nestedScrollEnabled
      style={[styles.frame, { maxHeight, borderColor, borderRadius: radius.card }]}
    >
      <Diagram {...diagram} />
    </ScrollView>
  );
}

function Diagram({ diagram, ink, onOverflow }: Omit<ReaderDiagramBlockProps, 'maxHeight'>) {
  const { colors, radius, spacing } = useTheme();
  const { direction, edges, source, supported } = diagram;
  const color = ink ?? colors['text.primary'];
  const card = { padding: spacing[3], gap: spacing[2] };
  if (!supported) {
    return (
      <View style={card}>
        <Text role="caption" color={ink ?? colors['text.secondary']}>
          此图表语法暂不能完整绘制；下面保留 producer 原始 Mermaid 源码，没有改写或补造节点。
        </Text>
        <SidewaysScroll onOverflow={onOverflow}>
          <Text role="caption" selectable color={color}>
            {source || '（producer 未提供可读图表源码）'}
          </Text>
        </SidewaysScroll>
      </View>
    );
  }

  const isVertical = direction === 'TB' || direction === 'BT';
  const box = (label: string) => (
    <View
      style={[
        styles.box,
        // Boxes side by side have the same width, so that the arrows of all rows are aligned.
        { flexBasis: isVertical ? 'auto' : 0 },
        { borderColor: color, borderRadius: radius.chip, padding: spacing[2] },
      ]}
    >
      <Text role="caption" selectable align="center" color={color}>
        {label}
      </Text>
    </View>
  );
  return (
    <View accessibilityLabel={`流程图，${edges.length} 条关系`} style={card}>
      <Text role="caption" color={ink ?? colors['text.secondary']}>{`流程图 · ${direction}`}</Text>
      {edges.map(({ from, to }, index) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: the order of the arrows never changes
          key={index}
          style={[styles.edge, { flexDirection: isVertical ? 'column' : 'row', gap: spacing[2] }]}
        >
          {box(from)}
          <Text role="callout" color={color}>
            {ARROWS[direction]}
          </Text>
          {box(to)}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flexGrow: 0, borderWidth: 1 },
  edge: { alignItems: 'center', justifyContent: 'center' },
  box: {
    flexGrow: 1,
    flexShrink: 1,
    alignSelf: 'stretch',
    borderWidth: 1,
    justifyContent: 'center',
  },
});
