import type { ReactNode } from 'react';
import { Surface, type SurfaceProps, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';

interface AlertPanelProps extends Pick<SurfaceProps, 'accessibilityLiveRegion' | 'testID'> {
  requestId?: string | null;
  children: ReactNode;
}

/** Says what went wrong with a sign-in, and under which number the server knows of it. */
export function AlertPanel({ requestId, children, ...surface }: AlertPanelProps) {
  const { spacing } = useTheme();
  return (
    <Surface
      {...surface}
      accessibilityRole="alert"
      level="surface3.attention"
      radius="card"
      style={{ padding: spacing[3], gap: spacing[1] }}
    >
      {children}
      {requestId ? (
        <Text role="micro" tone="secondary">
          请求号 {requestId}
        </Text>
      ) : null}
    </Surface>
  );
}
