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
