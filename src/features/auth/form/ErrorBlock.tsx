import { Text } from '@/ui/primitives';
import { AlertPanel } from './AlertPanel';
import type { AuthFormError } from './authError';

export function ErrorBlock({ error }: { error: AuthFormError | null }) {
  if (!error) return null;
  return (
    <AlertPanel accessibilityLiveRegion="assertive" requestId={error.requestId}>
      <Text role="callout" tone="danger">
        {error.title}
      </Text>
      <Text role="caption" tone="secondary">
        {error.hint}
      </Text>
    </AlertPanel>
  );
}
