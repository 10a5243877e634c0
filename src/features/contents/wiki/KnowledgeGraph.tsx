import { View } from 'react-native';
import type { WikiPageGraph } from '@/core/contract/records/wiki';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { minHitTarget, useTheme } from '@/ui/theme';
import { ExpandableList } from './ExpandableList';

interface KnowledgeGraphProps extends WikiPageGraph {
  currentPageId: string;
  onOpen: (slug: string) => void;
}

/** The links between the open page and others. */
export function KnowledgeGraph({ nodes, edges, currentPageId, onOpen }: KnowledgeGraphProps) {
  const { spacing } = useTheme();
  const pages = new Map(nodes.map((node) => [node.id, node]));
  if (edges.length === 0) {
    return (
      <Text role="caption" tone="secondary">
        当前版本没有返回可绘制的关系。
      </Text>
    );
  }
  return (
    <View
      testID="reader-knowledge-graph"
      accessibilityLabel={`知识图谱，${nodes.length} 个节点，${edges.length} 条连接`}
      style={{ gap: spacing[2] }}
    >
      <ExpandableList items={edges}>
        {(shown) =>
          shown.map(({ id, sourcePageId, targetPageId, referenceType, footnoteLabel }) => {
            const source = pages.get(sourcePageId);
            const target = pages.get(targetPageId);
            if (!source || !target) {
              return (
                <Surface key={id} level="surface3.attention" radius="card" style={{ padding: spacing[3] }}>
                  <Text role="caption">相关条目资料不完整，暂无法展开。</Text>
                </Surface>
              );
            }
            const other = sourcePageId === currentPageId ? target : source;
            return (
              <Surface
                key={id}
                radius="card"
                hairline="all"
                style={{ paddingHorizontal: spacing[3], paddingTop: spacing[3] }}
              >
                <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing[2] }}>
                  <Text role="callout" align="center" style={{ flex: 1 }}>
                    {source.title}
                  </Text>
                  <Text tone="tertiary">→</Text>
                  <Text role="callout" align="center" style={{ flex: 1 }}>
                    {target.title}
                  </Text>
                </View>
                <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing[2] }}>
                  <Text role="micro" tone="secondary" style={{ flex: 1 }}>
                    {[referenceType, footnoteLabel].filter(Boolean).join(' · ')}
                  </Text>
                  <Pressable44
                    accessibilityRole="link"
                    accessibilityLabel={`打开 ${other.title}`}
                    onPress={() => onOpen(other.slug)}
                    style={{ minHeight: minHitTarget, justifyContent: 'center' }}
                  >
                    <Text role="caption" tone="link">
                      打开节点
                    </Text>
                  </Pressable44>
                </View>
              </Surface>
            );
          })
        }
      </ExpandableList>
    </View>
  );
}
