import { Text } from '@/ui/primitives';
import { AlertPanel } from './AlertPanel';

export interface FormError {
  title: string;
  hint: string;
  requestId: string | null;
}

export function ErrorBlock({ error }: { error: FormError | null }) {
  if (!error) return null;
  return (
    <AlertPanel requestId={error.requestId}>
      <Text inLiveRegion role="callout" tone="danger">
        {error.title}
      </Text>
      <Text inLiveRegion role="caption" tone="secondary">
        {error.hint}
      </Text>
    </AlertPanel>
  );
}
