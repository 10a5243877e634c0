import { Surface, Text } from '@/ui/primitives';
import { useTheme } from '@/ui/theme';
import type { AuthFormError } from './authError';

export function ErrorBlock({ error }: { error: AuthFormError | null }) {
  const { spacing } = useTheme();
  if (!error) return null;
  return (
    <Surface
      accessibilityRole="alert"
      accessibilityLiveRegion="assertive"
      level="surface3.attention"
      radius="card"
      style={{ padding: spacing[3], gap: spacing[1] }}
    >
      <Text role="callout" tone="danger">
        {error.title}
      </Text>
      <Text role="caption" tone="secondary">
        {error.hint}
      </Text>
      {error.requestId ? (
        <Text role="micro" tone="tertiary">
          请求号 {error.requestId}
        </Text>
      ) : null}
    </Surface>
  );
}
