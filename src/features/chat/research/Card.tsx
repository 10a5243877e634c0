import type { ReactNode } from 'react';
import { Surface, type SurfaceLevel, Text } from '@/ui/primitives';
import { spacing } from '@/ui/theme';

interface CardProps {
  title: string;
  level?: SurfaceLevel;
  children: ReactNode;
}

export const Card = ({ title, level = 'surface', children }: CardProps) => (
  <Surface
    level={level}
    radius="card"
    style={{ gap: spacing[2], marginHorizontal: spacing.pageMargin, padding: spacing.cardPadding }}
  >
    <Text role="headline" accessibilityRole="header">
      {title}
    </Text>
    {children}
  </Surface>
);
