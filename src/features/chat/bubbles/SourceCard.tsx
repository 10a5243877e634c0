import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { AiSource } from '@/core/contract/records/assistant';
import { Icon, Pressable44, Surface, Text } from '@/ui/primitives';
import { ChevronDownIcon, ChevronRightIcon } from '@/ui/primitives/icons';
import { minHitTarget, spacing } from '@/ui/theme';

export function SourceCard({ sources }: { sources: readonly AiSource[] }) {
  const [isOpen, setIsOpen] = useState(false);
  if (sources.length === 0) return null;
  return (
    <Surface level="surface3.ai" radius="card">
      <Pressable44
        accessibilityLabel={`来源 ${sources.length} 条`}
        aria-expanded={isOpen}
        onPress={() => setIsOpen(!isOpen)}
        style={styles.header}
      >
        <Icon icon={isOpen ? ChevronDownIcon : ChevronRightIcon} size={16} tone="secondary" />
        <Text role="caption">{`来源 · ${sources.length} 条`}</Text>
      </Pressable44>
      {isOpen ? (
        <View style={styles.list}>
          {sources.map(({ title }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the sources of a reply never change their order
            <Text key={index} role="caption" tone="secondary" numberOfLines={2}>
              {title}
            </Text>
          ))}
        </View>
      ) : null}
    </Surface>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing[1],
    minHeight: minHitTarget,
    paddingHorizontal: spacing[3],
  },
  list: { gap: spacing[2], paddingHorizontal: spacing[3], paddingBottom: spacing[3] },
});
