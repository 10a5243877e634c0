import type { ReactNode } from 'react';
import { Pressable44, Surface, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';

interface TextCardProps {
  title: string;
  /** Screen readers read this after the title. */
  spoken: string;
  /** Shown between the title and the summary. */
  children: ReactNode;
  summary: string;
  onPress: () => void;
}

export const TextCard = ({ title, spoken, children, summary, onPress }: TextCardProps) => (
  <Pressable44
    accessibilityLabel={[title, spoken].filter(Boolean).join('，')}
    onPress={onPress}
    style={{ marginHorizontal: spacing.pageMargin }}
  >
    <Surface level="surface" radius="card" style={{ gap: spacing[2], padding: spacing.cardPadding }}>
      <Text role="headline" numberOfLines={2}>
        {title}
      </Text>
      {children}
      {summary ? (
        <Text role="caption" tone="secondary" numberOfLines={2}>
          {summary}
        </Text>
      ) : null}
    </Surface>
  </Pressable44>
);
