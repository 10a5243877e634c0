import type { ReactNode } from 'react';
import { Text } from '@/ui/primitives';

export const Headline = ({ children }: { children: ReactNode }) => (
  <Text role="headline" align="center">
    {children}
  </Text>
);

/** Explains what stands around it. */
export const Note = ({ children, centred = false }: { children: ReactNode; centred?: boolean }) => (
  <Text role="caption" tone="secondary" align={centred ? 'center' : undefined}>
    {children}
  </Text>
);

/** Says what went wrong with what was pressed above it, once something has. */
export const Failure = ({ children }: { children: string | null }) =>
  children ? (
    <Text role="caption" tone="danger" accessibilityLiveRegion="polite">
      {children}
    </Text>
  ) : null;
